/*
 * Draws the card with the display settings of a qimen board. Most rows are plain data in three
 * lists, which one helper turns into switches; two further rows choose among several values. The
 * card holds no state: it reads everything from the settings passed in and hands each change to
 * onSet, so a control moves only once the caller passes the new settings.
 */
import {
  canonicalPalaceTabValue,
  QIMEN_PALACE_TABS,
  QIMEN_SETTING_KEYS as KEYS,
  qimenOn,
  resolveRuMuMode,
} from '@vondrel/qimen';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { Seg } from '../controls/Seg';
import { optsOf } from '../controls/options';
import { Switch } from '../controls/Switch';
import { storedFlag } from '../table';
import type { QimenPanelProps } from './panel';
import './panels.css';

interface SwitchRow {
  label: string;
  key: string;
  /**
   * Handed to qimenOn as the default of the key. Many notes also state the default in words, so
   * the two have to be changed together.
   */
  def: '0' | '1';
  note: string;
}

/**
 * Shown in this order under the first heading, ahead of the 入墓口径 row. The key also serves as React
 * key, so it may occur only once in a list.
 */
const SHOWN: readonly SwitchRow[] = [
  {
    label: '宫位卦名',
    key: KEYS.showGua,
    def: '1',
    note: '宫格底部正中的卦名（巽/离/坤…），默认开',
  },
  {
    label: '宫位地支',
    key: KEYS.showDiZhi,
    def: '1',
    note: '宫格左下角的地支，四角宫两个（如艮宫「寅/丑」），默认开',
  },
  {
    label: '逐宫断语',
    key: KEYS.showGongTip,
    def: '0',
    note: '在卦名后补显方位和五行（默认关）',
  },
  {
    label: '神 / 门 / 星用全名',
    key: KEYS.palaceHintFullName,
    def: '1',
    note: '开 = 全名（值符 / 开门 / 天蓬），关 = 简称（符 / 开 / 蓬）。默认开',
  },
  {
    label: '宫位配色（主题色）',
    key: KEYS.palaceColor,
    def: '1',
    note: '宫格底色/描边取当前皮肤主题色；关掉回中性白底。吉凶在点宫后的详情里看',
  },
  {
    label: '五行颜色',
    key: KEYS.wuxingColor,
    def: '1',
    note: '门 / 星 / 天盘干 / 地盘干 / 盘头四柱按五行上色（与八字盘同一套色）；九神不论五行，恒用字色。关掉后一律用皮肤字色（深色皮肤自动用浅色字，不会看不见），默认开',
  },
  {
    label: '星门旺衰',
    key: KEYS.showWangShuai,
    def: '1',
    note: '给九星 / 八门 / 天盘干标旺衰词（默认开）；状态词口径在「旺衰与口径设置」里改',
  },
  {
    label: '十二长生',
    key: KEYS.showChangSheng,
    def: '0',
    note: '天盘干的长生与旺衰同格上下两行（上长生、下旺衰）；土的起点口径在「旺衰与口径设置」里改',
  },
  {
    label: '门迫 / 门制标记',
    key: KEYS.showMenGongPo,
    def: '1',
    note: '在八门旁标硬凶象一个字：迫＝门克宫、制＝宫克门，与门旺衰上下两行；和/比和不标',
  },
];

/**
 * Still under the first heading, but after the 入墓口径 row, which is why these rows are a list of
 * their own.
 */
const HIDDEN_LAYERS: readonly SwitchRow[] = [
  { label: '显示暗干', key: KEYS.boardAnGan, def: '1', note: '暗干层开关（默认开）' },
  {
    label: '显示暗支',
    key: KEYS.showAnZhi,
    def: '0',
    note: '在盘面显示「暗支（使用暗干）」，默认关',
  },
  {
    label: '宫位悬停浮窗',
    key: KEYS.gongHover,
    def: '1',
    note: '鼠标移到宫位上时显示该宫克应与卦数（先天/后天/河图），默认开',
  },
];

/**
 * These rows stand under a hint saying that open tabs follow only after 「应用设置」, while the hint of
 * the first heading promises an immediate effect. A new switch belongs in the list whose hint is
 * true for it.
 */
const PATTERNS: readonly SwitchRow[] = [
  {
    label: '格局标记',
    key: KEYS.showPatterns,
    def: '1',
    note: '把击刑、入墓、门制等格局与十干克应算进盘（默认开）；在宫辞/详情里看，盘面不画格局标记',
  },
  {
    label: '寄宫连线',
    key: KEYS.boardShowJiLine,
    def: '0',
    note: '中宫与寄入宫（坤2/艮8）之间画一条极淡虚线（默认关，可开）',
  },
];

/**
 * The array sets the order of the buttons; the object only supplies the texts.
 */
const RU_MU_MODE_OPTS = optsOf(['both', 'zhi', 'wuxing'], {
  both: '地支 + 五行',
  zhi: '只看地支',
  wuxing: '只看五行',
});
/**
 * The tabs and their order come from the qimen package, so a tab added there needs a text here
 * before this compiles.
 */
const PALACE_TAB_OPTS = optsOf(QIMEN_PALACE_TABS, {
  relation: '关系图',
  keYing: '克应',
  gongCi: '宫辞',
  numbers: '数字',
});

export function QimenBoardSetting({ settings, onSet }: QimenPanelProps) {
  // Called once for each list. Reading goes through qimenOn with the default of the row, writing
  // through storedFlag, so a switch turned off is stored as '0' and not removed; otherwise a
  // default of '1' would turn it on again.
  const switches = (rows: readonly SwitchRow[]) =>
    rows.map(({ label, key, def, note }) => (
      <FormRow key={key} label={label} note={note}>
        <Switch
          label={label}
          isOn={qimenOn(settings, key, def)}
          onChange={(isOn) => onSet(key, storedFlag(isOn))}
        />
      </FormRow>
    ));
  // May be a text that is none of the tabs; it is kept as it is so that the warning below can
  // quote it.
  const tab = canonicalPalaceTabValue(settings[KEYS.palaceTab], 'passthrough');
  // For an unknown tab no button is marked as chosen, and the warning explains which tab opens
  // instead.
  const isKnownTab = PALACE_TAB_OPTS.some(({ value }) => value === tab);
  return (
    <Card title="盘面设置" className="qimen-panel">
      <h3>宫位内显示元素</h3>
      <p className="hint">宫格里显示什么；开关即时生效，不必点「应用设置」</p>
      {switches(SHOWN)}
      <FormRow
        label="入墓口径"
        note="天盘干「墓」按哪套表判：地支＝十二长生墓支（乙戌·丙戌·丁丑），五行＝五行墓库（乙未·丙丁戌）。默认「地支 + 五行」都看（并集）；改完点「应用设置」重排本盘"
      >
        <Seg
          label="入墓口径"
          options={RU_MU_MODE_OPTS}
          value={resolveRuMuMode(settings)}
          onPick={(mode) => onSet(KEYS.ruMuMode, mode)}
        />
      </FormRow>
      {switches(HIDDEN_LAYERS)}
      <h3>格局与克应</h3>
      <p className="hint">属算的口径，随盘存快照；改完点页头「应用设置」才对已开页签生效</p>
      {switches(PATTERNS)}
      <FormRow label="宫位默认页签" note="打开宫位详情时默认停在哪个页签">
        <Seg
          label="宫位默认页签"
          options={PALACE_TAB_OPTS}
          value={tab}
          onPick={(picked) => onSet(KEYS.palaceTab, picked)}
        />
        {!isKnownTab && (
          <p className="setting-warning">{`存下的值「${tab}」认不出：宫位详情会停在「关系图」`}</p>
        )}
      </FormRow>
    </Card>
  );
}
