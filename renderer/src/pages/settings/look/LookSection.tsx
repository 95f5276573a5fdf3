/*
 * Puts together the card for the appearance: soft mode, reading theme, skin, font and font size.
 * Simple settings are tables for `SettingRows`, while skin and font have their own pickers. The
 * font is read from the application state and changed by its own action, `setUiFont`.
 */
import { useActions, useApp } from '../../../app';
import { FONT_SCALE_LEVELS } from '../../../settings/appearance/fontScale';
import { READ_THEMES } from '../../../settings/appearance/readThemes';
import type { SettingValue } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import { type Rows, SettingRows } from '../SettingRows';
import { FontFamilyPicker } from './FontFamilyPicker';
import { SkinGrid } from './SkinGrid';
import './look.css';

const SOFT: Rows = {
  'app.softMode': {
    label: '柔和模式',
    note: '轻度降低刺眼对比与色彩饱和度，长时间看盘更舒适（默认关，对当前皮肤即时生效）',
  },
};

/**
 * The labels come from `READ_THEMES`, so a theme added there appears here too.
 * `Object.fromEntries` loses the exact keys, hence the assertion; the type check won't notice a
 * value that has no label.
 */
const READER: Rows = {
  'book.readTheme': {
    label: '阅读器护眼',
    texts: Object.fromEntries(READ_THEMES.map(({ key, label }) => [key, label])) as Record<
      SettingValue<'book.readTheme'>,
      string
    >,
  },
};

/**
 * The levels become property names and thus strings, whatever type `value` has.
 */
const SIZE: Rows = {
  'app.fontScale': {
    label: '字体大小',
    texts: Object.fromEntries(FONT_SCALE_LEVELS.map(({ value, label }) => [value, label])),
    note: '盘面只放大到不重叠的上限；窗口比默认大时字号随之放大（更小不缩）',
  },
};

export function LookSection() {
  const uiFont = useApp((app) => app.uiFont);
  // Locks the font picker until the settings are ready, so that no font is picked before the
  // stored choice is known.
  const isReady = useApp((app) => app.settingsReady);
  const { setUiFont } = useActions();
  return (
    <Card>
      <SettingRows rows={SOFT} />
      <SettingRows rows={READER} />
      <p className="hint">
        选择应用皮肤：紫微盘、八字盘及整体界面配色随皮肤切换（修改即时生效并持久化）
      </p>
      <SkinGrid />
      <FormRow label="界面字体">
        <FontFamilyPicker value={uiFont} onChange={setUiFont} disabled={!isReady} />
      </FormRow>
      <SettingRows rows={SIZE} />
    </Card>
  );
}
