import { chinese } from './table';

/**
 * Characters that the table converts although traditional texts have them too, in other words:
 * 皇后, 公里, 夸父.
 */
const IN_BOTH = `
  丑丰于云仆佣准划吁吃后咨唇夸尸岩岳峰帘干并床挂斗晒朴杠杰涌游灶痴皂秘粽群肴腌苧范虱辟郁采里雇霉
  凄恒栖熏炖涂淀蚝跖`;
/** Traditional characters that are missing in the table. */
const FURTHER = `
  剋閑係繫餘衝歷複製隻麵錶佔瀋讚緻夥佈臟捨鍾髮鬚鬍遊彆儘併誌簽註託週暱慾禦彙穫弔為啟眾偽濕裡臺檯颱癒
  蹟綫衞薑捲闆嚐鹹菸牠祂噹痠唸兇嚥彿迴睏紮`;

const only = (characters: string) =>
  Array.from(characters)
    .filter((char) => !IN_BOTH.includes(char))
    .join('');
const TRADITIONAL = new RegExp(`[${only(chinese.T + FURTHER.replace(/\s/g, ''))}]`);
const SIMPLIFIED = only(chinese.S);
const HAS_SIMPLIFIED = new RegExp(`[${SIMPLIFIED}]`);

/** Ever smaller parts of a text. */
const PARTS = [
  /(?:(?! · )[^])+/g, // what our own texts join: 批注 · 里長范先生
  /[^「」『』“”‘’"《》〈〉]+/g, // quotations
  /[^。！？；\n]+/g, // sentences
  /[\u3400-\u9fff]+/g, // words between any marks
  new RegExp(`[^${SIMPLIFIED}]+`, 'g'), // 里長 in 关闭里長
];

interface TypedPart {
  start: number;
  part: string;
}

/**
 * The parts of a text that were typed in traditional characters: those with such a character, and
 * without any that is only simplified. Our own texts are simplified.
 */
export function typedInTraditional(text: string, start = 0, level = 0): TypedPart[] {
  if (!TRADITIONAL.test(text)) return [];
  if (level > 0 && !HAS_SIMPLIFIED.test(text)) return [{ start, part: text }];
  return Array.from(text.matchAll(PARTS[level] ?? /$^/g)).flatMap(({ 0: part, index }) =>
    typedInTraditional(part, start + index, level + 1),
  );
}
