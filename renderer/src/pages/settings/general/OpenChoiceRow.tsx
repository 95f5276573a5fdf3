import { useActions, useApp } from '../../../app';
import {
  defaultOpenChoice,
  OPEN_CHOICE_LABELS,
  OPEN_CHOICE_ORDER,
  OPEN_DEFAULT_SETTING_KEY,
} from '../../../archive/open/openChoice';
import { Seg } from '../../../settings/controls/Seg';
import { optsOf } from '../../../settings/controls/options';
import { FormRow } from '../../../ui/FormRow';

/**
 * The charts that open for a person of the archive. Systems that `nav.paipanList` leaves out don't
 * open, even if they are chosen here.
 */
export function OpenChoiceRow() {
  const choice = useApp((app) => defaultOpenChoice(app.settings));
  const { setSettingValue } = useActions();
  return (
    <FormRow
      label="命理档案打开默认"
      note="档案列表双击 / 「打开」按此直接出盘（紫微盘 / 八字盘 / 紫微+八字）；右键可临时改选，不改这里"
    >
      <Seg
        label="命理档案打开默认"
        options={optsOf(OPEN_CHOICE_ORDER, OPEN_CHOICE_LABELS)}
        value={choice}
        onPick={(picked) => setSettingValue(OPEN_DEFAULT_SETTING_KEY, picked)}
      />
    </FormRow>
  );
}
