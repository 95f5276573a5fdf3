/*
 * Keeps the list of skins and puts one of them on the root element as data-skin and data-tone,
 * where style sheets can select it. A stored value passes through normalizeSkin, then showSkin
 * sets the attributes. applySkin also writes the id to a local copy, and applyMirroredSkin reads
 * that copy back at start, so the page can have its skin before the settings have been read.
 */
import { readLocal, writeLocal } from '../../lib/localCopy';

export interface Skin {
  id: string;
  name: string;
  description: string;
  /** Page background and accent, as the picker shows them. */
  swatch: readonly [page: string, accent: string];
  /**
   * Ends up in data-tone. A dark skin marked 'light' here would miss the style rules that select
   * by tone.
   */
  tone: 'light' | 'dark';
}

export const SKINS: readonly Skin[] = [
  {
    id: 'default',
    name: '暖橙 · 默认',
    description: '现代极简 · 暖橙主色',
    swatch: ['#F5F6FA', '#E8761E'],
    tone: 'light',
  },
  {
    id: 'jade',
    name: '青玉 · 黛蓝',
    description: '清雅冷调 · 青玉碧色',
    swatch: ['#EEF4F6', '#2F8F8B'],
    tone: 'light',
  },
  {
    id: 'classic',
    name: '朱砂 · 古典',
    description: '宣纸暖调 · 朱砂古韵',
    swatch: ['#F3EDE0', '#B03A2E'],
    tone: 'light',
  },
  {
    id: 'dark',
    name: '玄墨 · 暗夜',
    description: '深色护眼 · 玄墨夜景',
    swatch: ['#16181D', '#C98A5B'],
    tone: 'dark',
  },
  {
    id: 'cyber',
    name: '赛博 · 紫电',
    description: '暗夜霓虹 · 电光紫青',
    swatch: ['#14101F', '#B26BFF'],
    tone: 'dark',
  },
  {
    id: 'gold',
    name: '鎏金 · 黑金',
    description: '暗黑奢华 · 鎏金点缀',
    swatch: ['#121212', '#D4AF37'],
    tone: 'dark',
  },
  {
    id: 'space',
    name: '星海 · 深蓝',
    description: '深邃星海 · 蔚蓝辉光',
    swatch: ['#0D1420', '#5B9BFF'],
    tone: 'dark',
  },
  {
    id: 'sakura',
    name: '樱粉 · 粉黛',
    description: '明快甜粉 · 樱花烂漫',
    swatch: ['#FBF2F6', '#E8598C'],
    tone: 'light',
  },
  {
    id: 'pudding',
    name: '奶黄 · 布丁',
    description: '软糯奶油 · 奶黄布丁',
    swatch: ['#FBF6E9', '#F2A93B'],
    tone: 'light',
  },
  {
    id: 'mint',
    name: '薄荷 · 奶绿',
    description: '清新软萌 · 薄荷奶绿',
    swatch: ['#F1FAF6', '#4FC3A1'],
    tone: 'light',
  },
  {
    id: 'cloud',
    name: '云朵 · 奶蓝',
    description: '晴空云朵 · 奶蓝软语',
    swatch: ['#F3F8FE', '#7FB2F2'],
    tone: 'light',
  },
  {
    id: 'taro',
    name: '芋泥 · 奶紫',
    description: '绵密芋泥 · 奶紫微甜',
    swatch: ['#F8F5FC', '#B28FE8'],
    tone: 'light',
  },
  {
    id: 'porcelain',
    name: '青花 · 素瓷',
    description: '白瓷青花 · 素雅国瓷',
    swatch: ['#F6F8FB', '#2F5FA3'],
    tone: 'light',
  },
  {
    id: 'bamboo',
    name: '竹青 · 墨韵',
    description: '竹影清韵 · 文人风骨',
    swatch: ['#F5F8F4', '#4E8A68'],
    tone: 'light',
  },
  {
    id: 'scroll',
    name: '缃黄 · 古籍',
    description: '缃帙旧卷 · 书香致远',
    swatch: ['#F4EEE0', '#8A6A28'],
    tone: 'light',
  },
  {
    id: 'ink',
    name: '水墨 · 丹青',
    description: '墨分五色 · 朱印点题',
    swatch: ['#F4F4F2', '#A63B30'],
    tone: 'light',
  },
  {
    id: 'eye',
    name: '护眼 · 绿豆沙',
    description: '经典豆沙绿 · 全站长时护眼',
    swatch: ['#D2F0D6', '#35694A'],
    tone: 'light',
  },
  {
    id: 'eyenight',
    name: '护眼 · 暗夜暖棕',
    description: '暖墨降蓝光 · 夜间舒适',
    swatch: ['#232019', '#C9A35B'],
    tone: 'dark',
  },
];

const DEFAULT_SKIN = 'default';
const SKIN_COPY = 'vdl.skin';

/**
 * The comparison is exact: 'jade' stays 'jade', while 'Jade', null, undefined or the id of a skin
 * no longer in the list all give 'default'. The result is therefore always an id from SKINS.
 */
export function normalizeSkin(value: unknown): string {
  return SKINS.find(({ id }) => id === value)?.id ?? DEFAULT_SKIN;
}

/** Style sheets can select by tone, so that their rules also apply to further dark skins. */
function showSkin(skin: string): void {
  // Both callers pass an id from normalizeSkin, so a tone is found. Without that, dataset would
  // store the text "undefined".
  const tone = SKINS.find(({ id }) => id === skin)?.tone;
  Object.assign(document.documentElement.dataset, { skin, tone });
}

export function applySkin(value: unknown): void {
  const skin = normalizeSkin(value);
  // Shown for the default skin too, because the attributes of the skin chosen before have to be
  // overwritten.
  showSkin(skin);
  writeLocal(SKIN_COPY, skin);
}

/** Applied before the first frame. The default skin needs no attribute. */
export function applyMirroredSkin(): void {
  // The copy is normalized again, since it may be absent or name a skin that the list does not
  // have.
  const skin = normalizeSkin(readLocal(SKIN_COPY));
  if (skin !== DEFAULT_SKIN) showSkin(skin);
}
