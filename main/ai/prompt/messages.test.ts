/*
 * Builds the messages for the user's own provider from small packs on disk and checks the text of
 * the system message. Two entry packs are laid before each test, and a skill is stored where a
 * test needs one. The tests then read the result through `systemOf`, so search, budget and
 * formatting are exercised together. They compare exact Chinese wording, so a changed prompt text
 * must be changed here too.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { withSkill } from '@vondrel/bridge';
import type { RawPackEntry, RelayRequest } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../../db/tempStore';
import { storeSkill } from '../materials/skillFiles';
import { hasRoomForSkill, materialBudgetChars } from './materialBlocks';
import { buildByokMessages } from './messages';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  store = tempStore();
  vi.spyOn(console, 'info').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  layPack('stars', [
    { title: '紫微', originalText: '紫微为帝座。', tags: ['紫微'] },
    { title: '天府', originalText: '天府为库。' },
  ]);
  layPack('palaces', [{ title: '财帛', originalText: '看财之来去。' }]);
});
afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

/** Installs an entry pack by hand. */
function layPack(id: string, entries: RawPackEntry[]): void {
  const folder = join(store.userData, 'knowledge');
  mkdirSync(join(folder, id), { recursive: true });
  writeFileSync(join(folder, id, 'pack.json'), JSON.stringify({ entries }));
  // The index is replaced on each call, so it lists both packs; otherwise the second call would
  // drop the first pack.
  const index = Object.fromEntries(
    ['stars', 'palaces'].map((pack) => [pack, { id: pack, fileName: 'pack.json' }]),
  );
  writeFileSync(join(folder, 'installed.json'), JSON.stringify(index));
}

/**
 * The default window of 32,000 tokens gives materials 13,440 characters, enough for everything in
 * most of these tests. The result is undefined if no system message was made.
 */
const systemOf = (request: Omit<RelayRequest, 'scene'>, maxCtx = 32_000) => {
  const [first] = buildByokMessages({ scene: 'study_interpret', ...request }, maxCtx).messages;
  return first?.role === 'system' ? first.content : undefined;
};
const asked = (...questions: string[]) =>
  questions.map((content) => ({ role: 'user' as const, content }));

test('the system message contains all materials in their order', () => {
  storeSkill('reading', {
    version: '1',
    files: [{ path: 'SKILL.md', content: '先看命宫。' }],
    fileCount: 1,
    totalBytes: 1,
  });
  const text = systemOf({
    messages: asked('紫微坐命如何？'),
    materialMode: 'search',
    skillId: 'reading',
    skillName: '读盘',
    context: {
      systemType: 'ziwei',
      chartFactsList: [{ wuxingju: '水二局' }],
      books: ['stars', 'gone'],
      bookNames: ['《《星曜》》', '佚书'],
      docText: '一段原文',
      personalContext: '本人的盘',
      noteRefs: [
        { uid: '1', name: '', notes: [{ time: '', text: ' ' }] },
        { uid: '2', name: '', notes: [{ time: '2026-01-01 08:00', text: '换了工作' }] },
      ],
    },
  })!;
  // The first record has only a blank note and is dropped before numbering, so the second one
  // becomes 档案1.
  const order = [
    '你是紫微斗数AI研习助手。\n本次按紫微斗数体系作答',
    '\n\n\n【紫微斗数结构化事实（原始数据）】\n（',
    '\n{"wuxingju":"水二局"}\n\n',
    '【技能流程：读盘】\n（以下是',
    '）\n先看命宫。\n\n',
    '【参考书：《星曜》（自动检索：命中 1/2 条，关键词 紫微）】\n',
    '\n【紫微】\n紫微为帝座。\n\n',
    '（注意：参考书《佚书》的本地内容未就绪，本次未注入其内容。）',
    '\n\n\n【回答格式要求】\n1. 引用书中原文时标注来源（如「《星曜》云：…」）；\n2. ',
    '\n\n\n参考文档：\n一段原文',
    '\n\n\n用户背景：\n本人的盘',
    '<personal_record>\n[档案1] 共 1 条\n 1. 2026-01-01 08:00 换了工作\n</personal_record>',
    '注意：本次为「自带模型（BYOK）」直连通道',
  ];
  const places = order.map((part) => text.indexOf(part));
  // Checked before the order, because a missing first part would give -1 and still count as
  // sorted.
  expect(places).not.toContain(-1);
  expect(places).toEqual(places.toSorted((a, b) => a - b));
  // This entry shares no term or character pair with the question, so it scores 0.
  expect(text).not.toContain('天府为库');
});

test('if a short question matches nothing, the previous one or two questions are searched for', () => {
  const how = (...questions: string[]) =>
    systemOf({
      messages: asked(...questions),
      materialMode: 'search',
      context: { books: ['stars'] },
    })?.match(/自动检索：(.+)）】/)?.[1];
  // Both entries are short enough to fit, hence 2.
  const nothing = '本次提问没有命中具体词条，已给目录 + 开头 2 条';
  const byEarlier = '本次提问没直接命中，已按上文提问命中 1/2 条，关键词 紫微';
  expect(how('紫微如何', '那好吗')).toBe(byEarlier);
  expect(how('紫微如何', '那好吗', '还有呢')).toBe(byEarlier);
  // Only the two questions before the last are searched for, and 紫微 is now three back.
  expect(how('紫微如何', '那好吗', '还有呢', '然后呢')).toBe(nothing);
  // 讲什么 marks a question about the whole book, so the earlier question isn't tried.
  expect(how('紫微如何', '书里讲什么')).toBe(nothing);
  expect(how('那好吗')).toBe(nothing);
});

test('books are searched for the question alone, also if it is in traditional characters', () => {
  // Reads the headings of the entries that were sent, which shows what the search matched.
  const entriesFor = (...questions: string[]) =>
    systemOf({
      messages: asked(...questions),
      materialMode: 'search',
      context: { books: ['stars'] },
    })?.match(/(?<=^【)(?:紫微|天府)(?=】$)/gm);
  // The skill text mentions 紫微, so that entry would appear as well if the skill were searched for.
  const skill = '【方法论：师传】\n先看紫微。';
  expect(entriesFor(withSkill(skill, '天府如何？'))).toEqual(['天府']);
  // In simplified characters this is 谁为库, whose pair 为库 occurs in the 天府 entry alone.
  expect(entriesFor('誰為庫？')).toEqual(['天府']);
  expect(entriesFor('天府如何？', withSkill(skill, '那好吗'))).toEqual(['天府']);
  // The line that names the charts contains 紫微, which must not count as part of the question.
  expect(entriesFor('（已引用案例：张三 · 紫微斗数）\n天府如何？', '那好吗')).toEqual(['天府']);
});

test('a question without materials is sent unchanged', () => {
  const messages = asked('你好');
  expect(buildByokMessages({ scene: '', messages }, 0)).toEqual({ messages, sentBooks: [] });
});

test('an answer is not asked to name materials that were not sent', () => {
  const messages = asked('你好');
  const context = { books: ['gone'], bookNames: ['佚书'] };
  // The notices about the absent book and skill still make a system message, but no title or skill
  // text was sent.
  const text = systemOf({ messages, skillId: 'absent', context });
  expect(text).toContain('参考书《佚书》的本地内容未就绪');
  expect(text).not.toContain('以上分析基于');
});

test('if charts fill the room, the skill is left out and each book gets the minimum', () => {
  // The facts exceed 5000 characters. A window of 8000 allows 4000, so nothing is left; one of
  // 32,000 allows 13,440, which leaves more than the 2000 a skill needs.
  const context = { chartFacts: { all: '盘'.repeat(5000) }, books: ['palaces'] };
  const withSkill = { messages: asked('一'), skillId: 'absent', context };
  const text = systemOf(withSkill, 8000);
  expect(text).toContain('（注意：本次绑定了技能「absent」，但当前模型的上下文太小');
  expect(systemOf(withSkill)).toContain('「absent」，但其内容尚未下载到本地');
  expect([8000, 32_000].map((maxCtx) => hasRoomForSkill(context, maxCtx))).toEqual([false, true]);
  expect(text).toContain('【参考书：《palaces》】\n【财帛】\n看财之来去。');
  // The factor is 1.2 × 0.35 = 0.42. A window of 0 counts as 32,000, 8000 gives 3360 and is raised
  // to 4000, and 400,000 gives 168,000 and is lowered to 160,000.
  expect([0, 8000, 128_000, 400_000].map(materialBudgetChars)).toEqual([
    13_440, 4000, 53_760, 160_000,
  ]);
});
