/*
 * Edits the qimen settings under two tabs. The basic rules are put together here from option
 * lists, and those for the board come from components of their own. The controls get at most the
 * key of their setting or its rows and no change handler, so nothing here collects or saves
 * values. The only state of the section is the tab shown.
 */
import {
  type AnGanMethod,
  canonicalJuSettingValue,
  QIMEN_DISH_LABELS,
  QIMEN_DISHES,
  QIMEN_JU_SELECT,
} from '@vondrel/qimen';
import { useState } from 'react';
import { useApp } from '../../app';
import type { Option } from '../../settings/controls/options';
import { readSetting } from '../../settings/table';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { InfoIcon } from '../../ui/icons';
import { Tabs } from '../../ui/Tabs';
import { juRiskText } from './qimen/juRiskText';
import { QimenBoardSetting } from './qimen/QimenBoardSetting';
import { QimenFeiPanSetting } from './qimen/QimenFeiPanSetting';
import { QimenMaKongSetting } from './qimen/QimenMaKongSetting';
import { QimenSelect } from './qimen/QimenSelect';
import { QimenWangShuaiSetting } from './qimen/QimenWangShuaiSetting';
import { QimenZhuanPanSetting } from './qimen/QimenZhuanPanSetting';
import { QIMEN_ROWS } from './qimen/rows';
import { SettingRows } from './SettingRows';

/**
 * `as const` keeps the keys as literals, from which the state below gets its type. A third tab
 * would also need its own branch there, since everything but `basic` shows the board settings.
 */
const TABS = [
  { key: 'basic', label: '基础设置' },
  { key: 'board', label: '起局 / 盘面' },
] as const;

export function QimenSection() {
  // Not stored, so the section starts with the basic settings whenever it is mounted.
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('basic');
  return (
    <>
      <Tabs label="奇门设置" items={TABS} active={tab} onPick={setTab} />
      {tab === 'basic' ? (
        <QimenBasics />
      ) : (
        <>
          <QimenMaKongSetting />
          <QimenZhuanPanSetting />
          <QimenFeiPanSetting />
          <QimenWangShuaiSetting />
          <QimenBoardSetting />
        </>
      )}
    </>
  );
}

const QIMEN_JIA_SELECT = [{ value: 'shijia', text: '时家奇门' }];
/**
 * The setting holds the dish in lower case, so `FEIPAN` becomes `feipan`. A dish without a label
 * is shown by its code.
 */
const QIMEN_DISH_SELECT = QIMEN_DISHES.map((dish) => ({
  value: dish.toLowerCase(),
  text: QIMEN_DISH_LABELS.get(dish) ?? dish,
}));
/**
 * The `Record` type makes the compiler demand an option for each method. The select uses only the
 * values, in this order. They can't be derived by lowering the case of the keys: `MEN_DI_PAN` is
 * stored as `men_dipan` and `FEI_GONG` as `feigong`.
 */
const QIMEN_ANGAN_SELECT: Record<AnGanMethod, Option> = {
  MEN_DI_PAN: { value: 'men_dipan', text: '八门对应的地盘' },
  FEI_GONG: { value: 'feigong', text: '飞宫法（时干加值使门，阴阳遁皆顺飞）' },
  GONG_FROM8: { value: 'gong_from8', text: '固定8宫起（兼容项）' },
  NONE: { value: 'none', text: '不排暗干' },
};

/** The rules for new boards. 应用设置 applies them to an open one. */
function QimenBasics() {
  // The value as stored. It is brought to its canonical form before the comparison below, and each
  // method other than `chaibu` shows a risk text.
  const ju = useApp((app) => app.settings['qimen.juMethod']);
  // Affects only the hint at the end. The settings can still be changed while the qimen entry is
  // hidden.
  const isOffered = useApp((app) => readSetting(app.settings, 'nav.paipanList').includes('qimen'));
  return (
    <Card>
      <QimenSelect
        label="奇门缺省类型"
        setting="qimen.defaultMode"
        options={QIMEN_JIA_SELECT}
        note="新建奇门盘默认用哪种「家」"
      />
      <QimenSelect
        label="盘面缺省起法"
        setting="qimen.defaultDish"
        options={QIMEN_DISH_SELECT}
        note="新建奇门盘的默认盘型"
      />
      <QimenSelect
        label="时家预设取局"
        setting="qimen.juMethod"
        options={QIMEN_JU_SELECT}
        note="定局法（决定局数）"
      />
      {canonicalJuSettingValue(ju) !== 'chaibu' && (
        <FormRow label="取局风险">
          <p className="setting-warning">{juRiskText(ju)}</p>
        </FormRow>
      )}
      <SettingRows rows={QIMEN_ROWS.ziShi} />
      <QimenSelect
        label="暗干取法"
        setting="qimen.anGanMethod"
        options={Object.values(QIMEN_ANGAN_SELECT)}
      />
      <p className="hint">
        <InfoIcon /> 奇门入口本身的显隐在「通用 → 排盘列表」里控制
        {!isOffered && ' —— 当前没勾「奇门遁甲」，左侧排盘菜单里看不到奇门入口'}。
      </p>
      <p className="hint">
        <InfoIcon /> 宫位内显示什么（卦名/地支/旺衰/十二长生/门迫门制/暗干暗支/格局/悬停…）统一在
        <b>「起局 / 盘面 → 盘面设置 → 宫位内显示元素」</b>里配，本页不再重复放开关。
      </p>
    </Card>
  );
}
