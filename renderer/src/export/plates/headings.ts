import { formatAskTime, parseAskTime, shortJuLabel } from '@vondrel/qimen';
import { composeTitle, QIMEN_PLATE_KIND } from './composeTitle';

/** The heading of an exported document. A shared picture shows parts of it below the board. */
export interface ExportHeading {
  title: string;
  subtitle: string;
}

/** Returns the rest of the first line that begins with `prefix`. */
function valueOf(facts: string, prefix: string): string {
  const line = facts.split('\n').find((each) => each.startsWith(prefix));
  return line?.slice(prefix.length).trim() ?? '';
}

/** The question in one line. Users paste it from chats, with several lines. */
function questionOf(facts: string): string {
  const [, question = ''] = /^占问：(.*?)\n(?:占类：|起卦时间：|【本卦】)/ms.exec(facts) ?? [];
  return question.trim().replace(/\s*\n\s*/g, ' ');
}

const BEN_GUA = /【本卦】([^（(]+)[（(]([^）)]+)[）)]/;
const BIAN_GUA = /【变卦】([^（(]+)[（(]/;

/** Makes the heading from the facts text of a hexagram, on screen or in a stored conversation. */
export function liuyaoHeadingFromFacts(facts: string | undefined): ExportHeading | undefined {
  const text = facts?.trim() ?? '';
  const [, benGua = '', detail = ''] = BEN_GUA.exec(text) ?? [];
  if (!benGua) return undefined;
  const [, bianGua] = BIAN_GUA.exec(text) ?? [];
  const [gong = '', rank = ''] = detail.split('·');
  const head = [gong.trim().replace(/宫$/, ''), rank.split(/[，,]/)[0]?.trim()];
  const question = questionOf(text);
  const asked = !question || question === '（未填写）' ? '未填写' : question;
  return {
    title: composeTitle([valueOf(text, '占类：'), composeTitle([benGua, bianGua], ' → ')]),
    subtitle: composeTitle([head.filter(Boolean).join('·'), `占问：${asked}`]),
  };
}

interface QimenPlateInfo {
  /** The title of the case, if the user has given it one. */
  name?: string;
  question?: string;
  category?: string;
  juLabel?: string;
  askTime?: string;
  /** 甲子日 乙丑时 */
  ganZhiTime?: string;
}

export function qimenHeadingFromFacts(
  facts: string | undefined,
  about: Pick<QimenPlateInfo, 'name' | 'category'> = {},
): ExportHeading | undefined {
  const text = facts?.trim() ?? '';
  const askTime = valueOf(text, '起局时刻：');
  const juLabel = valueOf(text, '局：');
  if (!askTime && !juLabel) return undefined;
  const [, , day, hour] = valueOf(text, '四柱：').split(/\s+/);
  return qimenHeading({ ...about, juLabel, askTime, ganZhiTime: hour && `${day}日 ${hour}时` });
}

function minuteOf(askTime: string | undefined): string {
  const time = parseAskTime(askTime);
  return time ? formatAskTime(time) : '';
}

export function qimenHeading(plate: QimenPlateInfo): ExportHeading {
  const { category, juLabel, askTime } = plate;
  return {
    title: composeTitle([QIMEN_PLATE_KIND, category, shortJuLabel(juLabel), minuteOf(askTime)]),
    subtitle: qimenShareSubtitle(plate),
  };
}

/** Practitioners know a board by the pillars of its day and hour rather than by the clock. */
export function qimenShareSubtitle(plate: QimenPlateInfo): string {
  const { name, category, juLabel, askTime, ganZhiTime, question } = plate;
  const asked = question?.trim();
  return composeTitle([
    name,
    category,
    shortJuLabel(juLabel),
    ganZhiTime?.trim() || minuteOf(askTime),
    asked && `占问：${asked}`,
  ]);
}
