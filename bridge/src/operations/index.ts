import { auth, crypto } from './account';
import { app } from './app';
import { brightness } from './brightness';
import { capture, util } from './capture';
import { caseCategory } from './caseCategories';
import { liuyao, qimen } from './cases';
import { changes } from './changes';
import { chatHistory } from './chats';
import { clipboard } from './clipboard';
import { customSkill } from './customSkills';
import { dataPath } from './dataPath';
import { groups } from './groups';
import { kb } from './knowledge';
import { migrate, personFiles } from './legacy';
import { log } from './log';
import { notes } from './notes';
import { persons } from './persons';
import { settings } from './settings';
import { snapshots } from './snapshots';
import { study } from './studyNotes';
import { window } from './windows';

/** Everything that `desk` offers: its types, the object itself and the handlers follow from here. */
export const operations = {
  app,
  window,
  capture,
  db: {
    ...changes,
    ...groups,
    ...persons,
    ...notes,
    ...settings,
    ...brightness,
    ...snapshots,
    ...personFiles,
    ...dataPath,
  },
  kb,
  study,
  chatHistory,
  customSkill,
  clipboard,
  liuyao,
  qimen,
  caseCategory,
  crypto,
  auth,
  util,
  migrate,
  log,
};
