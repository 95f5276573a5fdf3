import { auth, crypto } from './account';
import { ai, fortune } from './ai';
import { aiConfig, byok } from './aiConfig';
import { app } from './app';
import { brightness } from './brightness';
import { capture, util } from './capture';
import { caseCategory } from './caseCategories';
import { liuyao, qimen } from './cases';
import { changes } from './changes';
import { chatHistory } from './chats';
import { clipboard } from './clipboard';
import { community } from './community';
import { customSkill } from './customSkills';
import { dataPath } from './dataPath';
import { exportGroup } from './export';
import { exam } from './exam';
import { groups } from './groups';
import { kept } from './kept';
import { kb } from './knowledge';
import { migrate, personFiles } from './legacy';
import { log } from './log';
import { materials } from './materials';
import { message } from './messages';
import { notes } from './notes';
import { pack } from './packs';
import { pay } from './pay';
import { persons } from './persons';
import { profile } from './profile';
import { settings } from './settings';
import { snapshots } from './snapshots';
import { study } from './studyNotes';
import { sync } from './sync';
import { tips } from './tips';
import { track } from './track';
import { updater } from './updater';
import { window } from './windows';

/**
 * Everything that `desk` offers. Its type, the object itself and the table of handlers are derived
 * from this.
 */
export const operations = {
  app,
  window,
  capture,
  export: exportGroup,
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
  kept,
  kb,
  pack,
  study,
  ai,
  aiConfig,
  byok,
  fortune,
  materials,
  chatHistory,
  customSkill,
  clipboard,
  liuyao,
  qimen,
  caseCategory,
  crypto,
  auth: { ...auth, ...sync },
  tips,
  message,
  profile,
  pay,
  community,
  exam,
  util,
  migrate,
  track,
  updater,
  log,
};
