/*
 * Draws the switches for flying boards from a list of rows, reading each with its default and
 * storing changes as '1' or '0' through onSet. A longer hint appears while the centre gate is
 * switched off.
 */
import { QIMEN_SETTING_KEYS as KEYS, qimenOn } from '@vondrel/qimen';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { InfoIcon } from '../../ui/icons';
import { Switch } from '../controls/Switch';
import { storedFlag } from '../table';
import type { QimenPanelProps } from './panel';
import './panels.css';

/**
 * The first four are off unless stored otherwise, the last one is on.
 */
const ROWS: readonly [label: string, key: string, def: '0' | '1'][] = [
  ['天盘飞宫阴阳遁皆顺飞', KEYS.feiPanTianGanForward, '0'],
  ['神飞宫阴阳遁皆顺飞', KEYS.feiPanShenForward, '0'],
  ['星飞宫阴阳遁皆顺飞', KEYS.feiPanXingForward, '0'],
  ['门飞宫阴阳遁皆顺飞', KEYS.feiPanMenForward, '0'],
  ['中门参与飞宫', KEYS.feiPanCenterMenIn, '1'],
];

/**
 * The hint about the centre gate reads its key a second time, with the default '1' written out. It
 * has to equal the default in ROWS, or the hint and the switch would disagree while nothing is
 * stored.
 */
export function QimenFeiPanSetting({ settings, onSet }: QimenPanelProps) {
  return (
    <Card title="飞盘设置" className="qimen-panel">
      <p className="hint">只在盘型为「飞盘」时生效；四层顺飞开关属算的口径，改后需重排</p>
      {ROWS.map(([label, key, def]) => (
        <FormRow key={key} label={label}>
          <Switch
            label={label}
            isOn={qimenOn(settings, key, def)}
            onChange={(isOn) => onSet(key, storedFlag(isOn))}
          />
        </FormRow>
      ))}
      {!qimenOn(settings, KEYS.feiPanCenterMenIn, '1') && (
        <p className="hint">
          <InfoIcon />{' '}
          关掉后九门退化为八门（中宫没有门）；若这一局的值使门正落在中宫，该时刻会拒绝出盘（宁可不排，不排错盘）——
          换一个时刻或重新打开本项即可。
        </p>
      )}
    </Card>
  );
}
