import type { BookChapter, RawPackEntry } from '@vondrel/bridge';
import { inSimplified } from '@vondrel/bridge/chinese';
import { installedSkill, readSkillFile } from '../materials/skillFiles';
import { fieldsOf, listOf, parseJson } from '../protocols/fields';
import { clip, renderChapters, renderEntries } from './entryText';

/** Sections with such titles say what an answer must look like, so they are kept first. */
const SKILL_CONTRACT_RE =
  /输出格式|输出结构|结构|契约|规范|要求|禁忌|边界|自检|清单|评分|打分|维度/;
/** A section is only cut if it is the first one kept and has at least this much room. */
const SKILL_KEEP_FIRST = 2400;
const LEAST_DOCUMENT = 1000;
const TAIL_SHARE = 0.3;

export interface SkillMaterial {
  text: string;
  /** True if sections were left out, or if a text without sections was cut. */
  clipped: boolean;
  /** The titles of the sections that were left out. */
  omitted: string[];
}

/** A skill's instructions and the texts that come with it; null if it isn't on this computer. */
export function readSkillMaterial(skillId: string, maxChars: number): SkillMaterial | null {
  const { files = [] } = installedSkill(skillId) ?? {};
  const main = files.find((path) => /(^|[\\/])skill\.md$/i.test(path));
  const contents = files
    .filter((path) => path !== main)
    .map((path) => ({ path, raw: readSkillFile(skillId, path) }))
    .filter(({ raw }) => raw)
    .map(({ path, raw }) => `【技能自带内容：${path}】\n${renderContentFile(path, raw!)}`);
  const method = main && readSkillFile(skillId, main);
  const [document, ...others] = method ? [method, ...contents] : contents;
  if (!document) return null;

  const whole = [document, ...others].join('\n\n');
  if (whole.length <= maxChars) return { text: whole, clipped: false, omitted: [] };
  const tail = others.join('\n\n');
  if (!tail) return clipSkillSmart(document, maxChars);
  const forTail = Math.min(tail.length, Math.floor(maxChars * TAIL_SHARE));
  const cut = clipSkillSmart(document, Math.max(LEAST_DOCUMENT, maxChars - forTail));
  const room = Math.max(0, maxChars - cut.text.length);
  return { ...cut, text: `${cut.text}\n\n${clip(tail, room)}` };
}

/** Shortens a document by leaving out whole sections. */
export function clipSkillSmart(text: string, maxChars: number): SkillMaterial {
  if (text.length <= maxChars) return { text, clipped: false, omitted: [] };
  const [preamble = '', ...sections] = text.split(/^(?=## )/m);
  // A document that begins with a section has no preamble.
  const isSection = preamble.startsWith('## ');
  const all = (isSection ? [preamble, ...sections] : sections).map((body) => ({
    body,
    title: body.split('\n', 1)[0]!.trim(),
  }));
  if (all.length === 0) return { text: clip(text, maxChars), clipped: true, omitted: [] };

  const isContract = ({ title }: { title: string }) => SKILL_CONTRACT_RE.test(inSimplified(title));
  const ordered = [...all.filter(isContract), ...all.filter((section) => !isContract(section))];
  const kept = new Set<object>();
  let output = isSection ? '' : preamble;
  for (const section of ordered) {
    const room = maxChars - output.length;
    const fits = section.body.length <= room;
    if (!fits && (kept.size > 0 || room < SKILL_KEEP_FIRST)) continue;
    output += section.body.slice(0, room);
    kept.add(section);
  }
  const omitted = all
    .filter((section) => !kept.has(section))
    .map(({ title }) => title.replace(/^#+\s*/, ''));
  if (omitted.length > 0) output += omission(omitted);
  return { text: output, clipped: omitted.length > 0, omitted };
}

const omission = (titles: string[]) =>
  `\n\n…（本文档因长度限制为**节选**，已省略 ${titles.length} 个小节：${titles.join(' / ')}。若缺少你需要的输出格式或字段名规范，请严格按用户可见的既有格式作答，**不要自创字段名**。）\n`;

/** Turns a file of entries or chapters into text; returns any other file unchanged. */
export function renderContentFile(path: string, raw: string): string {
  if (!/\.json$/i.test(path)) return raw;
  const { entries, book } = fieldsOf(parseJson(raw));
  const chapters = listOf(fieldsOf(book).chapters);
  if (listOf(entries).length > 0) return renderEntries(entries as RawPackEntry[]);
  return chapters.length > 0 ? renderChapters(chapters as BookChapter[]) : raw;
}
