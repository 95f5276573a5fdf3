/*
 * Lays out the board settings: groups of QIMEN_ROWS under two headings, then a segmented control
 * for the tab on which a palace opens. That control reads its value from the app settings and
 * writes the pick back under the same key, so the component keeps no state of its own.
 */
import { canonicalPalaceTabValue, QIMEN_PALACE_TABS } from '@vondrel/qimen';
import { useActions, useApp } from '../../../app';
import { optsOf } from '../../../settings/controls/options';
import { Seg } from '../../../settings/controls/Seg';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import { SettingRows } from '../SettingRows';
import { QIMEN_ROWS } from './rows';
import './panels.css';

const PALACE_TAB_OPTS = optsOf(QIMEN_PALACE_TABS, {
  relation: '关系图',
  keYing: '克应',
  gongCi: '宫辞',
  numbers: '数字',
});

export function QimenBoardSetting() {
  // The check below needs an unrecognised value to come through here unreplaced. If a default took
  // its place, the warning could neither appear nor quote what was stored.
  const tab = useApp((app) =>
    canonicalPalaceTabValue(app.settings['qimen.palace.tab'], 'passthrough'),
  );
  const { setSettingValue } = useActions();
  const isKnownTab = PALACE_TAB_OPTS.some(({ value }) => value === tab);
  return (
    <Card title="盘面设置" className="qimen-panel">
      <h3>宫位内显示元素</h3>
      <p className="hint">宫格里显示什么；开关即时生效，不必点「应用设置」</p>
      <SettingRows rows={QIMEN_ROWS.shown} />
      <SettingRows rows={QIMEN_ROWS.ruMu} />
      <SettingRows rows={QIMEN_ROWS.layers} />
      <h3>格局与克应</h3>
      <p className="hint">属算的口径，随盘存快照；改完点页头「应用设置」才对已开页签生效</p>
      <SettingRows rows={QIMEN_ROWS.patterns} />
      <FormRow label="宫位默认页签" note="打开宫位详情时默认停在哪个页签">
        <Seg
          label="宫位默认页签"
          options={PALACE_TAB_OPTS}
          value={tab}
          onPick={(picked) => setSettingValue('qimen.palace.tab', picked)}
        />
        {!isKnownTab && (
          <p className="setting-warning">{`存下的值「${tab}」认不出：宫位详情会停在「关系图」`}</p>
        )}
      </FormRow>
    </Card>
  );
}
