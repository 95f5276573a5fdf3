import {
  canonicalJuSettingValue,
  QIMEN_AN_GAN_METHODS,
  QIMEN_DISH_LABELS,
  QIMEN_DISHES,
  QIMEN_JU_SELECT,
  QIMEN_SETTING_KEYS as KEYS,
  resolveQimenEnum,
  resolveQimenZiShi,
} from '@vondrel/qimen';
import { useState } from 'react';
import { useActions, useApp } from '../../app';
import { Seg } from '../../settings/controls/Seg';
import type { Option } from '../../settings/controls/options';
import { QimenSelect } from '../../settings/controls/QimenSelect';
import { juRiskText } from '../../settings/qimen/juRiskText';
import { QimenBoardSetting } from '../../settings/qimen/QimenBoardSetting';
import { QimenFeiPanSetting } from '../../settings/qimen/QimenFeiPanSetting';
import { QimenMaKongSetting } from '../../settings/qimen/QimenMaKongSetting';
import { QimenWangShuaiSetting } from '../../settings/qimen/QimenWangShuaiSetting';
import { QimenZhuanPanSetting } from '../../settings/qimen/QimenZhuanPanSetting';
import { readSetting } from '../../settings/table';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { Tabs } from '../../ui/Tabs';

const TABS = [
  { key: 'basic', label: '基础设置' },
  { key: 'board', label: '起局 / 盘面' },
] as const;

export function QimenSection() {
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('basic');
  const settings = useApp((app) => app.settings);
  const { setSettingValue } = useActions();
  const panel = { settings, onSet: setSettingValue };
  return (
    <>
      <Tabs label="奇门设置" items={TABS} active={tab} onPick={setTab} />
      {tab === 'basic' ? (
        <QimenBasics />
      ) : (
        <>
          <QimenMaKongSetting {...panel} />
          <QimenZhuanPanSetting {...panel} />
          <QimenFeiPanSetting {...panel} />
          <QimenWangShuaiSetting {...panel} />
          <QimenBoardSetting {...panel} />
        </>
      )}
    </>
  );
}

const QIMEN_JIA_SELECT = [{ value: 'shijia', text: '时家奇门' }];
const QIMEN_DISH_SELECT = QIMEN_DISHES.map((dish) => ({
  value: dish.toLowerCase(),
  text: QIMEN_DISH_LABELS.get(dish) ?? dish,
}));
const QIMEN_ANGAN_SELECT = [
  { value: 'men_dipan', text: '八门对应的地盘' },
  { value: 'feigong', text: '飞宫法（时干加值使门，阴阳遁皆顺飞）' },
  { value: 'gong_from8', text: '固定8宫起（兼容项）' },
  { value: 'none', text: '不排暗干' },
];
const QIMEN_ZISHI_SELECT = [
  { value: 'currentDay', text: '视为当日' },
  { value: 'nextDay', text: '视为次日' },
];

/** The option by which boards are cast, however the stored text is spelt. */
function optionCast<Code extends string>(
  options: readonly Option[],
  stored: string | undefined,
  codes: readonly Code[],
  def: Code,
): string | undefined {
  const code = resolveQimenEnum(stored, codes, def);
  return options.find(({ value }) => resolveQimenEnum(value, codes, def) === code)?.value;
}

interface SelectRowProps {
  label: string;
  setting: string;
  options: readonly Option[];
  def: string;
  note?: string;
  /** As the select understands it; what is stored unless given. */
  raw?: string;
}

function SelectRow({ label, setting, note, raw, ...select }: SelectRowProps) {
  const stored = useApp((app) => app.settings[setting]);
  const { setSettingValue } = useActions();
  return (
    <FormRow label={label} note={note}>
      <QimenSelect
        label={label}
        raw={raw ?? stored}
        onChange={(value) => setSettingValue(setting, value)}
        {...select}
      />
    </FormRow>
  );
}

/** The rules by which new boards are cast; an open one takes them over by 应用设置. */
function QimenBasics() {
  const settings = useApp((app) => app.settings);
  const { setSettingValue } = useActions();
  const ju = canonicalJuSettingValue(settings[KEYS.juMethod]);
  const isOffered = readSetting(settings, 'nav.paipanList').includes('qimen');
  return (
    <Card>
      <SelectRow
        label="奇门缺省类型"
        setting={KEYS.defaultMode}
        options={QIMEN_JIA_SELECT}
        def="shijia"
        note="新建奇门盘默认用哪种「家」"
      />
      <SelectRow
        label="盘面缺省起法"
        setting={KEYS.defaultDish}
        options={QIMEN_DISH_SELECT}
        raw={optionCast(QIMEN_DISH_SELECT, settings[KEYS.defaultDish], QIMEN_DISHES, 'ZHUANPAN')}
        def="zhuanpan"
        note="新建奇门盘的默认盘型"
      />
      <SelectRow
        label="时家预设取局"
        setting={KEYS.juMethod}
        options={QIMEN_JU_SELECT}
        raw={ju}
        def="chaibu"
        note="定局法（决定局数）"
      />
      {ju !== 'chaibu' && (
        <FormRow label="取局风险">
          <p className="setting-warning">{juRiskText(settings[KEYS.juMethod])}</p>
        </FormRow>
      )}
      <FormRow label="晚子时(23-24点)">
        <Seg
          label="晚子时(23-24点)"
          options={QIMEN_ZISHI_SELECT}
          value={resolveQimenZiShi(settings).value}
          onPick={(value) => setSettingValue(KEYS.ziShi, value)}
        />
      </FormRow>
      <SelectRow
        label="暗干取法"
        setting={KEYS.anGanMethod}
        options={QIMEN_ANGAN_SELECT}
        raw={optionCast(
          QIMEN_ANGAN_SELECT,
          settings[KEYS.anGanMethod],
          QIMEN_AN_GAN_METHODS,
          'MEN_DI_PAN',
        )}
        def="men_dipan"
      />
      <p className="hint">
        ⓘ 奇门入口本身的显隐在「通用 → 排盘列表」里控制
        {!isOffered && ' —— 当前没勾「奇门遁甲」，左侧排盘菜单里看不到奇门入口'}。
      </p>
      <p className="hint">
        ⓘ 宫位内显示什么（卦名/地支/旺衰/十二长生/门迫门制/暗干暗支/格局/悬停…）统一在
        <b>「起局 / 盘面 → 盘面设置 → 宫位内显示元素」</b>里配，本页不再重复放开关。
      </p>
    </Card>
  );
}
