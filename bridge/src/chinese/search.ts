import { HAN, s2t, t2s } from './convert';
import { shownInTraditional } from './shown';
import { chinese } from './table';
import { WORDS } from './words';

/** Further forms that people type in Taiwan and Hong Kong, each after its simplified character. */
const TYPED_FORMS = `
  里裡 着著 台臺 台檯 台颱 了瞭 愈癒 迹蹟 线綫 卫衞 姜薑 卷捲 板闆 尝嚐 只祇 只衹 升昇 升陞 咸鹹 鉴鑒
  烟菸 你妳 它牠 它祂 铺舖 艳艷 当噹 酸痠 锈銹 鸡鷄 念唸 凶兇 污汙 泄洩 彩綵 坛罈 团糰 奸姦 家傢 炮砲
  恶噁 蒙矇 蒙濛 弥瀰 回迴 叹歎 溪谿 链鍊 喂餵 出齣 才纔 借藉 困睏 扎紮 折摺 症癥 累纍 饥饑 剩賸 梁樑
  面麪 泛氾 碗盌 荡盪 朱硃 墙墻 幸倖 合閤 昆崑 暗闇 曲麯 咽嚥 千韆 秋鞦 蔑衊 向曏 刮颳 呆獃`;

/** The simplified character of each form that the table lacks, such as 余 for 餘. */
const simplifiedForms = new Map(
  [...Object.keys(WORDS), ...TYPED_FORMS.trim().split(/\s+/)]
    .map(([simplified = '', form = '']) => [form, simplified] as const)
    .filter(([form, simplified]) => form !== simplified),
);

/** 垄 and 垅 have the same traditional form, so they count as one character. */
const simplifiedOf = (char: string): string => t2s(s2t(simplifiedForms.get(char) ?? char));

/** These are simplified characters, too. Alone, 乾 is the trigram, and not another form of 干. */
const ALSO_SIMPLIFIED = '乾覆';

function writtenAs(char: string, isAlone: boolean): string[] {
  const simplified = simplifiedOf(char);
  const shown = s2t(simplified);
  const forms = [char, simplified, shown];
  const { S, T } = chinese;
  for (let at = T.indexOf(shown); at >= 0; at = T.indexOf(shown, at + 1)) forms.push(S.charAt(at));
  for (const [form, of] of simplifiedForms) if (forms.includes(of)) forms.push(form);
  if (!isAlone) return forms;
  const isOwn = ALSO_SIMPLIFIED.includes(char);
  return forms.filter((form) => (isOwn ? form === char : !ALSO_SIMPLIFIED.includes(form)));
}

const escaped = (char: string) => `\\u{${char.codePointAt(0)?.toString(16)}}`;

/** A pattern for the text in upper or lower case, in simplified or traditional characters. */
function anyWriting(text: string): string {
  const chars = Array.from(text);
  return chars
    .map(
      (char) =>
        `[${writtenAs(char, chars.length === 1)
          .map(escaped)
          .join('')}]`,
    )
    .join('');
}

/** Matches the keyword wherever it is in a text, however it is written. */
export const keywordPattern = (keyword: string): RegExp => new RegExp(anyWriting(keyword), 'giu');

/** Returns a function that tells whether a text contains the keyword, however it is written. */
export function textFinder(keyword: string): (text: string | null | undefined) => boolean {
  const pattern = new RegExp(anyWriting(keyword), 'iu');
  return (text) => pattern.test(text ?? '');
}

/**
 * Tells whether two names of groups or the like are the same for the user: 财运 and 財運 look the
 * same on a traditional page.
 */
export const isSameName = (name: string, other: string): boolean =>
  new RegExp(`^${anyWriting(name.trim())}$`, 'iu').test(other.trim());

/** The text in simplified characters, for searches in our own texts. */
export const inSimplified = (text: string): string =>
  text.replace(HAN, (char) => (ALSO_SIMPLIFIED.includes(char) ? char : simplifiedOf(char)));

/**
 * The keyword as typed, in simplified and in traditional characters, for searches that compare
 * characters literally.
 */
export function writingsOf(keyword: string): string[] {
  const simplified = inSimplified(keyword);
  return [...new Set([keyword, simplified, s2t(simplified), shownInTraditional(simplified)])];
}
