/** Separates an incomplete answer from the reason why it broke off. */
export const BROKE_OFF = '\n\n> 未完成：';

/** Separates the user's own skill from the question that is sent with it. */
const ASKED = '\n\n【问题】\n';

export const withSkill = (skill: string, question: string): string => skill + ASKED + question;

/** The question of a message that may have a skill before it. */
export function questionIn(message: string): string {
  const at = message.lastIndexOf(ASKED);
  return at < 0 ? message : message.slice(at + ASKED.length);
}

/** Puts the name in 《》, whether it has them already or not. */
export const bookTitle = (name: string): string =>
  `《${name.replace(/^《+/, '').replace(/》+$/, '')}》`;

/** Must stay one line in this form: exported documents recognise it and leave it out. */
function bookDisclaimerText(names: readonly string[]): string {
  const books = names.flatMap((name) => (name.trim() ? bookTitle(name.trim()) : []));
  const sources = books.join('') || '本地参考资料';
  return `声明：以上分析基于${sources}相关文献与星曜结构，结合您提供的命盘数据作出。命理研习仅供传统文化参考，不构成任何人生决策建议。`;
}

const DISCLAIMER =
  /[声聲]明\s*[:：]|特此[声聲]明|[仅僅]供.{0,8}[参參]考|不[构構]成.{0,12}(?:建[议議]|依[据據])/;
const END = 300;

/** Adds the disclaimer to an answer that used books, unless the answer already ends with one. */
export function ensureBookDisclaimer(answer: string, names: readonly string[]): string {
  if (!answer || !names.some(Boolean) || DISCLAIMER.test(answer.slice(-END))) return answer;
  return `${answer.trimEnd()}\n\n${bookDisclaimerText(names)}`;
}
