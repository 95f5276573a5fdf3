/*
 * The patterns are for text with half-width characters. They match only the number or the account,
 * not the word before it.
 */

/** What people type between the groups of a number. */
const GAP = '[-.·()\\s]{0,3}';
const YEAR = '(?:19|20)\\d\\d';
/** 2026-02-10, 10/02/2026, 20260210, 202602101030, 2026年, 1990-1999; 5000元, 26-35岁 */
const DATE_OR_AMOUNT = [
  `${YEAR}(?:[-./]\\d\\d?(?!\\d)|年|-${YEAR}(?!\\d)|(?:0[1-9]|1[0-2])(?:[0-2]\\d|3[01])(?:\\d{4})?(?!\\w))`,
  `\\d\\d?[-./]\\d\\d?[-./]${YEAR}`,
  '\\d[\\d,.-]*\\s?(?:元(?!旦)|[块塊圆圓万萬亿億岁歲])',
].join('|');

/** Numbers that look like no other ones. */
const PHONES = [
  // 中国大陆
  `(?:(?:[+]|00)?86${GAP})?1[3-9]\\d(?!\\s(?:${DATE_OR_AMOUNT}))[-.·\\s]?\\d{4}[-.·\\s]?\\d{4}`,
  // 台湾
  `(?:(?:[+]|00)?886${GAP}0?|(?<!\\d{4}-)0)9\\d\\d${GAP}\\d{3}${GAP}\\d{3}`,
  '09-\\d{4}-\\d{4}',
  // 香港、澳门
  `(?:[+]|00)?85[23]${GAP}[2-9]\\d{3}${GAP}\\d{4}`,
  // 新加坡、马来西亚
  `(?:[+]|00)65${GAP}[3689]\\d{3}${GAP}\\d{4}`,
  `(?:(?:[+]|00)60${GAP}0?|(?<!\\d{4}-)0)1\\d${GAP}\\d{3,4}${GAP}\\d{4}`,
].join('|');

/** A number that could be anything, perhaps with the codes of a country and an area. */
const PHONE = `(?:[+(]*\\d{1,4}[-.·()\\s]{1,3}){0,2}?(?!${DATE_OR_AMOUNT})(?:[1-9]\\d{2,3}${GAP}\\d{4}|\\d{9,12})(?!\\d)`;
const PHONE_WORD =
  '手[机機提]|座[机機]|[电電][话話]|[致来來][电電]|[联聯][系络絡](?:方式)?|phone|(?<![a-z])(?:tel|mobile|contact|hp|whatsapp)';

const ACCOUNT = `(?!${DATE_OR_AMOUNT})[a-z\\d][\\w.-]{3,}\\w`;
const ACCOUNT_WORD = '微信|薇信|wechat|weixin|wx|vx|加v|v信|qq|扣扣|(?<![a-z]\\s?)line';

/** 微信号：, LINE ID: @, 手機（香港） */
const after = (word: string): string =>
  `(?<=(?:${word})\\s?(?:同?[号號][码碼]?|[账帐賬帳][号號户戶]|(?:id|no|number)(?![a-z\\d]))?[.]?` +
  `(?:\\([^()]{1,6}\\))?\\s?[是为為]?\\s?[:=]?\\s{0,9}@?)`;

const CONTACT = new RegExp(
  [
    '(?<![\\w.+-])[\\w.+-]+@[\\w-]+(?:\\.[\\w-]+)+',
    `(?<!\\d|0\\.)(?:${PHONES})(?!\\d)`,
    `${after(`${PHONE_WORD}|${ACCOUNT_WORD}`)}${PHONE}(?:(?:\\s?\\([^()]{1,6}\\))?[/、,;或\\s]{1,3}(?:(?:${PHONES})(?!\\d)|${PHONE}))*\\w*`,
    `${after(ACCOUNT_WORD)}${ACCOUNT}`,
  ].join('|'),
  'gi',
);

const FULL_WIDTH = /[！-～]/g;
const inHalfWidth = (text: string): string =>
  text.replace(FULL_WIDTH, (char) => String.fromCharCode(char.charCodeAt(0) - 0xfee0));

/**
 * Replaces phone numbers, accounts and mail addresses, as they are written in mainland China,
 * Taiwan, Hong Kong, Macau, Singapore and Malaysia. Where a number alone could also be something
 * else, only the word before it tells.
 */
export function maskContacts(text: string): string {
  let masked = '';
  let end = 0;
  for (const { 0: contact, index } of inHalfWidth(text).matchAll(CONTACT)) {
    masked += `${text.slice(end, index)}***`;
    end = index + contact.length;
  }
  return masked + text.slice(end);
}
