import type { KbEntryRow } from '@vondrel/bridge';
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import type { ChartTab, Shushu } from '../../../app';
import type { PersonInput } from '../../../birth/types';
import type { StudyFacts } from '../../../charts/studyFacts';
import { fakePage } from '../../../lib/fakePage';
import { attachThick, clearBaziThick, loadBaziThick, type PackEntry } from './baziThick';
import { placeFloat } from './placeFloat';
import { saveStudyNote } from './saveStudyNote';
import { StudyPopup } from './StudyPopup';
import { notedChart, studyUid } from './studyUid';

describe('the pop-up', () => {
  let popup: StudyPopup<string>;
  beforeEach(() => {
    vi.useFakeTimers();
    popup = new StudyPopup();
    popup.follow('命宫');
  });
  afterEach(() => vi.useRealTimers());

  it('closes 300 ms after the pointer has left the element', () => {
    popup.follow(null);
    vi.advanceTimersByTime(299);
    expect(popup.get()).toBe('命宫');
    vi.advanceTimersByTime(1);
    expect(popup.get()).toBeNull();
  });

  it('stays while the pointer is over it, or back on the board', () => {
    popup.follow(null);
    popup.enter();
    popup.follow(null);
    vi.advanceTimersByTime(1000);
    expect(popup.get()).toBe('命宫');
    popup.leave();
    vi.advanceTimersByTime(200);
    popup.keep();
    vi.advanceTimersByTime(1000);
    expect(popup.get()).toBe('命宫');
  });

  it('closes by itself again after the user closed it with its own button', () => {
    popup.enter();
    popup.close();
    popup.follow('太阳');
    popup.follow(null);
    vi.advanceTimersByTime(300);
    expect(popup.get()).toBeNull();
  });
});

test.each([
  ['beside the pointer', { x: 100, y: 100 }, { left: 114, top: 110 }],
  ['left of it near the right edge', { x: 1180, y: 100 }, { left: 766, top: 110 }],
  ['above it near the lower edge', { x: 100, y: 700 }, { left: 114, top: 390 }],
  ['inside the window when neither side has room', { x: 100, y: 290 }, { left: 114, top: 10 }, 600],
])('it stands %s', (_, pointer, expected, height = 300) => {
  expect(placeFloat(pointer, { width: 400, height }, { width: 1280, height: 800 })).toEqual(
    expected,
  );
});

describe('excerpts of the entry packs', () => {
  const facts = { title: '甲' } as StudyFacts;
  const entry = (section: string, ...tags: string[]): PackEntry => ({
    section,
    tags,
    source: '卷一',
    vernacularText: `说${section}`,
  });
  const reader = (entries: readonly PackEntry[]) => ({
    products: vi.fn(async () => [
      { assetId: 'a', name: '甲书', category: 'BAZI' },
      { assetId: 'b', name: '乙书', category: 'BAZI' },
      { assetId: 'dts_jingyao_1', name: '无类之书' },
      { assetId: 'c', name: '紫微之书', category: 'ZIWEI' },
    ]),
    entries: async (assetId: string) => (assetId === 'a' ? entries : []),
  });
  const topicsOf = (key: string) =>
    attachThick(facts, key).thick?.entries.map(({ topic }) => topic);
  afterEach(clearBaziThick);

  it('are the two best matches, with an entry on the word itself first', async () => {
    expect(attachThick(facts, '甲')).toBe(facts);
    await loadBaziThick(
      reader([
        entry('论十干', '甲'),
        entry('论甲木性情', '十干'),
        entry('甲木', '十干'),
        entry('杂论', '甲乙'),
        entry('论六合', '合而不化'),
      ]),
    );
    expect(topicsOf('甲')).toEqual(['甲木', '论十干']);
    // 3 for a tag that holds the word, 2 for a heading
    expect(topicsOf('而不')).toEqual(['论六合']);
    expect(topicsOf('性情')).toEqual(['论甲木性情']);
    expect(attachThick(facts, '癸').thick).toEqual({
      entries: [],
      pending: [{ assetId: 'b', name: '乙书' }],
    });
  });

  it('are cut to the length that the pop-up shows', async () => {
    const long = { section: '', tags: ['甲'], vernacularText: '今'.repeat(221) };
    await loadBaziThick(
      reader([
        { ...long, originalText: '古'.repeat(91), source: '一' },
        { ...long, originalText: '古'.repeat(90), source: '二' },
      ]),
    );
    const [cut, whole] = attachThick(facts, '甲').thick?.entries ?? [];
    expect(cut).toEqual({
      book: '甲书',
      topic: '甲',
      source: '一',
      text: `${'今'.repeat(220)}\n〔原文〕${'古'.repeat(90)}…`,
    });
    expect(whole?.text).toMatch(/古$/);
  });

  it('are read once, and dropped when the user signs out, even while loading', async () => {
    const packs = reader([entry('甲木')]);
    const first = loadBaziThick(packs);
    const second = loadBaziThick(packs);
    clearBaziThick();
    await Promise.all([first, second]);
    expect(packs.products).toHaveBeenCalledTimes(1);
    expect(attachThick(facts, '甲')).toBe(facts);
  });

  it('are found by the ids of the packs in a catalogue without categories', async () => {
    await loadBaziThick({
      products: async () => [
        { assetId: 'dts_jingyao_1', name: '滴天髓精要' },
        { assetId: 'ziwei_1', name: '紫微之书' },
      ],
      entries: () => Promise.reject(new Error('unreadable')),
    });
    expect(attachThick(facts, '甲').thick?.pending.map(({ name }) => name)).toEqual(['滴天髓精要']);
  });
});

describe('the notes of a chart', () => {
  const tabOf = (part: Partial<PersonInput> = {}, more: Partial<ChartTab> = {}): ChartTab => {
    const born = { year: 1990, month: 1, day: 11, hour: 8, minute: 30 };
    const person = { name: '张三', gender: 'male', dateType: 'solar', ...born, ...part } as const;
    const { hour: origHour } = person;
    return { id: 't', name: '张三', shushu: 'ziwei', panType: 'sihua', person, origHour, ...more };
  };
  const facts: StudyFacts = {
    title: '命宫',
    subtitle: '',
    factLines: ['主星：七杀'],
    brief: '',
    keywords: [],
    cacheKey: 'p1_palace_寅',
  };

  it('belong to the person while the chart shows their stored birth', () => {
    expect(studyUid(tabOf({}, { uid: 'p1' }))).toBe('p1');
  });

  it('are never shared by two charts', () => {
    const charts = [
      tabOf(),
      tabOf({ hour: 14 }),
      tabOf({ minute: 31 }),
      tabOf({ month: 11, day: 1 }),
      tabOf({ gender: 'female' }),
      tabOf({ dateType: 'lunar' }),
      tabOf({ dateType: 'lunar', isLeap: true }),
      tabOf({ longitude: 87.617 }),
      tabOf({}, { uid: 'p1' }),
      tabOf({ hour: 14 }, { uid: 'p1', origHour: 8 }),
      tabOf({ hour: 14 }, { uid: 'p2', origHour: 8 }),
    ];
    expect(new Set(charts.map(studyUid)).size).toBe(charts.length);
  });

  it('name the birth, and an older note without it is replaced without a question', async () => {
    let entry: Partial<KbEntryRow> | undefined;
    fakePage({
      'kb.getEntry': async () => entry,
      'kb.listEntries': async () => [],
      'kb.saveEntry': async (saved: Partial<KbEntryRow>) => void (entry = { ...entry, ...saved }),
    });
    const mayReplace = vi.fn(async () => false);
    const save = () => saveStudyNote(facts, notedChart(tabOf({}, { uid: 'p1' }), {}), mayReplace);
    expect(await save()).toBe('new');
    const named = entry?.body ?? '';
    expect(named).toContain('主星：七杀\n生辰：男 公历 1990-01-11 08:30\n');

    const body = named.replace(/生辰：.*\n/, '');
    entry = { ...entry, body, generated: '' };
    expect(await save()).toBe('known');
    expect(entry.body).toBe(named);
    expect(mayReplace).not.toHaveBeenCalled();
    // The user has deleted the birth.
    entry = { ...entry, body };
    expect(await save()).toBe('kept');
  });

  function keptNotes() {
    const entries = new Map<string, Partial<KbEntryRow>>();
    fakePage({
      'kb.getEntry': async (id: string) => entries.get(id),
      'kb.listEntries': async () => [...entries.values()],
      'kb.saveEntry': async (saved: KbEntryRow) =>
        void entries.set(saved.id, { ...entries.get(saved.id), ...saved }),
    });
    return entries;
  }
  const saveFor = (born: Partial<PersonInput>, shushu: Shushu = 'ziwei') =>
    saveStudyNote(facts, notedChart(tabOf(born, { uid: 'p1', shushu }), {}), async () => false);

  const SHANGHAI = { cityName: '上海市', longitude: 121.47, latitude: 31.23 };
  it.each<[what: string, Shushu, Partial<PersonInput>, 'known' | 'new']>([
    ['another minute', 'ziwei', { minute: 45 }, 'known'],
    ['the other calendar', 'ziwei', { dateType: 'lunar', year: 1989, month: 12, day: 15 }, 'known'],
    ['the same hour by the sun', 'ziwei', SHANGHAI, 'known'],
    ['another hour by the sun', 'ziwei', { ...SHANGHAI, longitude: 87.6 }, 'new'],
    ['a place, which 八字 does not use', 'char8', SHANGHAI, 'known'],
    ['a minute that moves the 起运 of 八字', 'char8', { minute: 45 }, 'new'],
  ])('are replaced as long as the chart is the same: %s', async (_, shushu, corrected, was) => {
    keptNotes();
    await saveFor({}, shushu);
    expect(await saveFor(corrected, shushu)).toBe(was);
    expect(await saveFor({}, shushu)).toBe('known');
  });

  it('of stems and of branches that combine are two', async () => {
    keptNotes();
    const noted = notedChart(tabOf({}, { uid: 'p1', shushu: 'char8' }), {});
    for (const [subtitle, cacheKey] of [
      ['酉辰六合', 'p1_bazi_rel_2_3_he_zhi'],
      ['乙庚天干五合', 'p1_bazi_rel_2_3_he'],
    ] as const) {
      const saving = saveStudyNote({ ...facts, subtitle, cacheKey }, noted, async () => false);
      expect(await saving).toBe('new');
    }
  });

  it('of a former birth stay, with the remarks of the user', async () => {
    const entries = keptNotes();
    const save = (hour: number) => saveFor({ hour });
    expect(await save(5)).toBe('new');
    const [former] = entries.values();
    former!.note = '很准';
    expect(await save(7)).toBe('new');
    expect(await saveFor({ hour: 7, minute: 45 })).toBe('known');
    expect([...entries.values()].map(({ note }) => note)).toEqual(['很准', undefined]);
    expect(await save(5)).toBe('known');
    // The user no longer needs the former one.
    entries.delete([...entries.keys()][0]!);
    expect(await save(7)).toBe('known');
    expect(entries.size).toBe(1);
  });
});
