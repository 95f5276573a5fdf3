/*
 * Lets the user tick the chart systems of the sidebar. The setting is one stored value, which is
 * parsed into keys for the checkboxes and serialized again on a change.
 */
import { useActions, useApp } from '../../../app';
import { Checks } from '../../../settings/controls/Checks';
import { optsOf } from '../../../settings/controls/options';
import {
  PAIPAN_KEYS,
  PAIPAN_LABELS,
  parsePaipanList,
  serializePaipanList,
} from '../../../settings/paipanList';
import { FormRow } from '../../../ui/FormRow';

/** The chart systems that the sidebar offers. */
export function PaipanRow() {
  // Taken directly from the settings, not through `readSetting`, so `parsePaipanList` has to cope
  // with whatever is stored there.
  const stored = useApp((app) => app.settings['nav.paipanList']);
  const { setSettingValue } = useActions();
  return (
    <FormRow label="排盘列表" note="勾选哪些盘显示在左侧「排盘」菜单里，至少保留一项">
      <Checks
        options={optsOf(PAIPAN_KEYS, PAIPAN_LABELS)}
        picked={parsePaipanList(stored)}
        onChange={(keys) => setSettingValue('nav.paipanList', serializePaipanList(keys))}
      />
    </FormRow>
  );
}
