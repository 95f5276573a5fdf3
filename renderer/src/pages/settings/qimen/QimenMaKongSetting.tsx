/*
 * Offers two groups of checkboxes whose choices are kept as lists in the settings. `readSetting`
 * supplies the ticked tokens, and each change replaces the whole list of its own key, leaving the
 * other group alone.
 */
import { KONG_TOKENS, MA_STAR_TOKENS } from '@vondrel/qimen';
import { useActions, useApp } from '../../../app';
import { Checks } from '../../../settings/controls/Checks';
import { optsOf } from '../../../settings/controls/options';
import { KONG_TEXTS, MA_STAR_TEXTS } from '../../../settings/qimenTexts';
import { readSetting } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import './panels.css';

/** Which 马星 and 空亡 a board marks. */
export function QimenMaKongSetting() {
  const settings = useApp((app) => app.settings);
  // A setting is stored as text, so the picked tokens are joined with commas: tokens a and b
  // become "a,b", and nothing ticked becomes an empty string. A token must therefore not contain a
  // comma.
  const { setSettingValue } = useActions();
  return (
    <Card title="马星空亡设置" className="qimen-panel">
      <FormRow label="马星">
        <Checks
          options={optsOf(MA_STAR_TOKENS, MA_STAR_TEXTS)}
          picked={readSetting(settings, 'qimen.maStars')}
          onChange={(stars) => setSettingValue('qimen.maStars', stars.join(','))}
        />
      </FormRow>
      <FormRow label="空亡">
        <Checks
          options={optsOf(KONG_TOKENS, KONG_TEXTS)}
          picked={readSetting(settings, 'qimen.kongWang')}
          onChange={(pillars) => setSettingValue('qimen.kongWang', pillars.join(','))}
        />
      </FormRow>
    </Card>
  );
}
