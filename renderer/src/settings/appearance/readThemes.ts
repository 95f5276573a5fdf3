import type { SettingValue } from '../table';

interface ReadTheme {
  key: SettingValue<'book.readTheme'>;
  label: string;
  description: string;
  /** Paper and ink. */
  swatch: readonly [string, string];
}

/** The colours of the book reader, for the reader itself and for the settings page. */
export const READ_THEMES: readonly ReadTheme[] = [
  {
    key: 'default',
    label: '默认',
    description: '跟随当前皮肤',
    swatch: ['#F5F6FA', '#212121'],
  },
  {
    key: 'bean',
    label: '绿豆沙',
    description: '经典护眼绿底，白天久读不累',
    swatch: ['#D2F0D6', '#22331F'],
  },
  {
    key: 'dark',
    label: '暗夜',
    description: '近黑底 + 柔和灰字，夜间不刺眼',
    swatch: ['#0E1013', '#C3C8CE'],
  },
];
