/*
 * Shows the ziwei settings under a row of tabs, with the chosen tab held in local state. Tabs that
 * carry `rows` share one generic card, while the other two have components of their own.
 */
import type { PanType } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions } from '../../../app';
import { Card } from '../../../ui/Card';
import { Tabs } from '../../../ui/Tabs';
import { SettingRows } from '../SettingRows';
import { MiaoWangEditor } from './brightness/MiaoWangEditor';
import { ZIWEI_ROWS } from './rows';

/**
 * A tab without `rows` needs its own branch in the component, or it would show nothing. `as const`
 * keeps the keys exact for the state's type and lets the `in` test narrow a tab to those with
 * rows.
 */
const ZIWEI_TABS = [
  { key: 'common', label: '通用' },
  { key: 'sanhe', label: '三合', rows: ZIWEI_ROWS.sanhe },
  { key: 'sihua', label: '四化', rows: ZIWEI_ROWS.sihua },
  { key: 'feixing', label: '飞星', rows: ZIWEI_ROWS.feixing },
  { key: 'schools', label: '四化星', rows: ZIWEI_ROWS.schools },
  { key: 'stars', label: '星曜', rows: ZIWEI_ROWS.stars },
  { key: 'brightness', label: '庙旺' },
] as const;

export function ZiweiSection() {
  // The key also serves as the card's React key, so switching tabs mounts a new card instead of
  // reusing the rows of the last one.
  const [ziweiTab, setZiweiTab] = useState<(typeof ZIWEI_TABS)[number]['key']>('common');
  // The lookup cannot fail, since the state's type admits only keys taken from this list.
  const tab = ZIWEI_TABS.find((one) => one.key === ziweiTab)!;
  return (
    <>
      <Tabs label="紫微设置" items={ZIWEI_TABS} active={ziweiTab} onPick={setZiweiTab} />
      {ziweiTab === 'common' && <CommonRules />}
      {ziweiTab === 'brightness' && <MiaoWangEditor />}
      {'rows' in tab && (
        <Card key={ziweiTab}>
          {ziweiTab === 'schools' && (
            <p className="hint">四化派别：各天干四化星组合（修改即时生效）</p>
          )}
          <SettingRows rows={tab.rows} />
        </Card>
      )}
    </>
  );
}

function CommonRules() {
  // The style row hands its new value to `setPanType` as well. The cast there is unchecked, so the
  // values offered by ZIWEI_ROWS.style must all be valid pan types.
  const { setPanType } = useActions();
  return (
    <Card>
      <p className="hint">
        紫微盘通用口径（默认盘型 / 晚子时 / 闰月 /
        盘面显示项）。这里改的都是紫微盘自己的设置，不会影响八字、六爻与奇门；奇门的晚子时在「设置 →
        奇门 → 基础设置 → 晚子时(23-24点)」单独配。
      </p>
      {/* Also changes the style of the open chart. */}
      <SettingRows rows={ZIWEI_ROWS.style} onSet={(style) => setPanType(style as PanType)} />
      <SettingRows rows={ZIWEI_ROWS.common} />
    </Card>
  );
}
