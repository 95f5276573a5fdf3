/*
 * Draws the three settings for turning boards, each as a row of buttons built from a list. A
 * warning follows while the centre palace is lodged in any way other than 'kun2'.
 */
import { QIMEN_SETTING_KEYS as KEYS } from '@vondrel/qimen';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { Seg } from '../controls/Seg';
import { type Option, pickOptValue } from '../controls/options';
import { CENTER_GONG_OPTS, GOD_STYLE_OPTS, TIAN_QIN_OPTS } from './options';
import type { QimenPanelProps } from './panel';
import './panels.css';

/**
 * The options differ in their value types, so they are widened to plain text here.
 */
const ROWS: readonly [label: string, key: string, options: readonly Option[]][] = [
  ['八神用字', KEYS.godStyle, GOD_STYLE_OPTS],
  ['天禽寄宫', KEYS.tianQin, TIAN_QIN_OPTS],
  ['中宫寄宫', KEYS.centerGong, CENTER_GONG_OPTS],
];

export function QimenZhuanPanSetting({ settings, onSet }: QimenPanelProps) {
  // The first option is the fallback, so its place in the list matters. The buttons and the
  // warning both read through this function, so the warning always fits the button shown as
  // chosen.
  const valueOf = (key: string, options: readonly Option[]) =>
    pickOptValue(options, settings[key], options[0]?.value ?? '');
  return (
    <Card title="转盘设置" className="qimen-panel">
      <p className="hint">三项转盘专有参数，随盘存快照；改完点页头「应用设置」才对已开页签生效。</p>
      {ROWS.map(([label, key, options]) => (
        <FormRow key={key} label={label}>
          <Seg
            label={label}
            options={options}
            value={valueOf(key, options)}
            onPick={(value) => onSet(key, value)}
          />
        </FormRow>
      ))}
      {valueOf(KEYS.centerGong, CENTER_GONG_OPTS) !== 'kun2' && (
        <p className="setting-warning">
          非默认口径（页头有「中宫寄…」提示）；随盘存快照，旧案例不受影响。
        </p>
      )}
    </Card>
  );
}
