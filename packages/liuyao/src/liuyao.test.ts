/*
 * Tests the package through its index, from the hexagram tables over casting and line relations to
 * the finished text. `gua` finds a hexagram by name, and `cast` builds a chart from a default
 * moment and method, so a case states only what differs. The table test rebuilds each hexagram
 * from its palace by rule instead of listing all 64. The default cast is also the source of the
 * text in `FACTS`, so changing its defaults changes what that text must be.
 */
import { describe, expect, it } from 'vitest';
import {
  backsToYaoValue,
  bianRelationsOf,
  buildLiuYaoChart,
  buildLiuYaoFacts,
  calcHeChong,
  findFuShen,
  findGuaByYao,
  GUA_64,
  GUA_BY_NAME,
  type GuaRecord,
  type LiuYaoChart,
  type LiuYaoInput,
  modN,
  numberToGua,
  relationsOf,
  yaoGanZhiOf,
} from './index';

/**
 * Throws on an unknown name, so that a misspelt case fails with the name and not later on an
 * undefined record.
 */
function gua(name: string): GuaRecord {
  const found = GUA_BY_NAME.get(name);
  if (!found) throw new Error(`no hexagram ${name}`);
  return found;
}

/**
 * The default moment has the year 辰 (5), 正月初一 and the hour 巳 (6). The base 5 + 1 + 1 = 7 puts 艮
 * above; 7 + 6 = 13 leaves 5, 巽, below and 1 as the moving line: 山风蛊.
 */
function cast(input: Partial<LiuYaoInput>): ReturnType<typeof buildLiuYaoChart> {
  return buildLiuYaoChart({ askTime: '2024-02-10 10:30', method: 'TIME', ...input });
}

describe('the sixty-four hexagrams', () => {
  it('follow from each pure hexagram by inverting lines', () => {
    const patterns = new Set<string>();
    for (const record of GUA_64) {
      // The eight hexagrams of a palace stand together in the list, with `gongSeq` 0 to 7, so
      // going back that many places reaches the pure one.
      const pure = GUA_64[record.index - record.gongSeq];
      const bits = [1, 2, 3, 4, 5, 6].map((pos) => lineBit(pure ?? record, pos));
      const inverted = Math.min(record.gongSeq, 5);
      for (let i = 0; i < inverted; i++) bits[i] = 1 - (bits[i] ?? 0);
      if (record.gongSeq >= 6) bits[3] = 1 - (bits[3] ?? 0);
      if (record.gongSeq === 7) for (let i = 0; i < 3; i++) bits[i] = 1 - (bits[i] ?? 0);
      expect(findGuaByYao(bits)?.name).toBe(record.name);
      expect((record.shiPos + 2) % 6).toBe(record.yingPos - 1);
      patterns.add(bits.join(''));
    }
    // Six bits have 64 patterns, so this shows that no two records share one and none is left out.
    expect(patterns.size).toBe(64);
  });

  it.each([
    ['天风姤', '辛丑 辛亥 辛酉 壬午 壬申 壬戌', 1, 4],
    ['火天大有', '甲子 甲寅 甲辰 己酉 己未 己巳', 3, 6],
    ['风泽中孚', '丁巳 丁卯 丁丑 辛未 辛巳 辛卯', 4, 1],
    ['地水师', '戊寅 戊辰 戊午 癸丑 癸亥 癸酉', 3, 6],
  ])('%s has its najia, 世 and 应', (name, najia, shi, ying) => {
    const record = gua(name);
    const lines = [1, 2, 3, 4, 5, 6].map((pos) => yaoGanZhiOf(record, pos));
    expect([lines.join(' '), record.shiPos, record.yingPos]).toEqual([najia, shi, ying]);
  });

  it.each([
    ['天风姤', [[2, '妻财', '甲寅', '木']]],
    [
      '风泽中孚',
      [
        [3, '子孙', '丙申', '金'],
        [5, '妻财', '丙子', '水'],
      ],
    ],
    ['地雷复', [[2, '父母', '乙巳', '火']]],
    ['乾为天', []],
  ])('伏神 of %s', (name, hidden) => {
    const found = findFuShen(gua(name)).map((f) => [f.pos, f.liuQin, f.ganZhi, f.wuxing]);
    expect(found).toEqual(hidden);
  });

  it('ten are 六冲 and eight are 六合', () => {
    const named = (kind: string): string[] =>
      GUA_64.filter((record) => calcHeChong(record) === kind).map((record) => record.name);
    // These are the eight pure hexagrams with 天雷无妄 and 雷天大壮. The names stand in the order of
    // `GUA_64`, so reordering that table fails here as well.
    expect(named('六冲')).toEqual(
      '乾为天 坎为水 艮为山 震为雷 巽为风 天雷无妄 离为火 坤为地 雷天大壮 兑为泽'.split(' '),
    );
    expect(named('六合')).toEqual(
      '天地否 水泽节 山火贲 雷地豫 火山旅 地雷复 地天泰 泽水困'.split(' '),
    );
  });
});

function lineBit(record: GuaRecord, pos: number): number {
  // A pure hexagram repeats one trigram, whose bits follow from the name's place in the list.
  const trigrams: Record<string, string> = {
    乾: '111',
    兑: '110',
    离: '101',
    震: '100',
    巽: '011',
    坎: '010',
    艮: '001',
    坤: '000',
  };
  return Number(trigrams[record.gong]?.[(pos - 1) % 3]);
}

describe('casting', () => {
  // Multiples of n, with 0 among them, give n itself. A negative number is lifted first: -3 + 8 =
  // 5.
  it.each([
    [0, 8, 8],
    [16, 8, 8],
    [-3, 8, 5],
    [12, 6, 6],
  ])('%i modulo %i is %i', (v, n, expected) => {
    expect(modN(v, n)).toBe(expected);
  });

  it('three coins make the four line values', () => {
    expect([0, 1, 2, 3].map(backsToYaoValue)).toEqual([6, 7, 8, 9]);
  });

  it.each<[string, Partial<LiuYaoInput>, string, number[]]>([
    ['digits 38526', { method: 'NUMBER_1', numbers: [3, 8, 5, 2, 6] }, '坤为地', [6]],
    ['a single digit', { method: 'NUMBER_1', numbers: [7] }, '山地剥', [1]],
    ['11 and 4', { method: 'NUMBER_2', numbers: [11, 4] }, '火雷噬嗑', [3]],
    [
      '11 and 4 with the 午 hour',
      { method: 'NUMBER_2', numbers: [11, 4], addHourToMoving: true, askTime: '2024-02-10 12:00' },
      '火雷噬嗑',
      [4],
    ],
    ['fractions are cut', { method: 'NUMBER_2', numbers: [3.7, 0.5] }, '火地晋', [3]],
    ['six static lines', { method: 'MANUAL', yao: [7, 7, 7, 8, 8, 8] }, '地天泰', []],
  ])('%s', (_, input, name, moving) => {
    const chart = cast(input);
    expect([chart.benGua.name, chart.movingPositions]).toEqual([name, moving]);
    expect(chart.bianYaoList).toHaveLength(moving.length > 0 ? 6 : 0);
  });

  it('large numbers have exact remainders, and too large ones give a readable error', () => {
    const most = Number.MAX_SAFE_INTEGER; // 9007199254740991: remainder 7 by 8 and 1 by 6
    // The moving line is 1 + 1 = 2, from the remainders by 6. Adding the numbers themselves would
    // exceed the safe integers.
    expect(numberToGua('NUMBER_2', [most, most], 1)).toEqual({ upper: 7, lower: 7, moving: 2 });
    expect(() => cast({ method: 'NUMBER_2', numbers: [most + 1, 1] })).toThrow(/报数过大/);
  });

  it.each<[Partial<LiuYaoInput>, string]>([
    [{ method: 'ONLINE', yao: [7] }, '在线起卦/手动排卦需要提供 6 个爻值（6/7/8/9）'],
    [{ method: 'NUMBER_1', numbers: [] }, '单数起卦需要提供报数'],
    [{ method: 'NUMBER_2', numbers: [3] }, '双数起卦需要提供报数'],
  ])('an error names the missing input: %o', (input, message) => {
    expect(() => cast(input)).toThrow(message);
  });

  // A date alone must mean local midnight, whatever the time zone of the machine, and seconds are
  // not shown.
  it.each<[Date | string, string]>([
    ['2024-02-29', '2024-02-29 00:00'],
    ['2024-02-10T10:30:40', '2024-02-10 10:30'],
    [new Date(2024, 1, 10, 10, 30), '2024-02-10 10:30'],
  ])('asked at %s', (askTime, solar) => {
    expect(cast({ askTime }).timeInfo.solar).toBe(solar);
  });

  // `Date` alone would move 30 February to 1 March and 24:00 to the next day. Month 13 passes the
  // parser's check of the day and is refused as an invalid `Date`.
  it.each([
    '2024-02-30',
    '2023-02-29 10:30',
    '2024-04-31T10:30:00Z',
    '2024-02-10 24:00',
    '2024-13-01 10:30',
    '',
    '明天',
    new Date(Number.NaN),
    null as unknown as Date,
  ])('refuses the moment %s', (askTime) => {
    expect(() => cast({ askTime })).toThrow('起卦时间无效');
  });

  it('at 23:30 the next day is cast and the civil date is shown', () => {
    const { timeInfo, benGua, movingPositions } = cast({ askTime: '2024-02-09 23:30' });
    // 2024-02-10 is lunar 正月初一, day 甲辰: base 5 + 1 + 1 = 7, with 子 8.
    expect([benGua.name, movingPositions]).toEqual(['山地剥', [2]]);
    // Both pillars belong to the next day: the 子 hour of a 甲 day is 甲子.
    expect([timeInfo.dayGanZhi, timeInfo.hourGanZhi]).toEqual(['甲辰', '甲子']);
    expect([timeInfo.solar, timeInfo.lunar]).toEqual(['2024-02-09 23:30', '腊月三十']);
  });

  it.each([
    // 立春 2026-02-04 04:02, 腊月十七: 巳 (6) + 12 + 17 = 35, then 午 (7).
    ['2026-02-03 23:30', '火雷噬嗑', 6],
    ['2026-02-04 00:30', '火雷噬嗑', 6],
    ['2026-02-04 04:30', '雷山小过', 3],
    // 立春 2024-02-04 16:27, 腊月廿五: 卯 (4) + 12 + 25 = 41.
    ['2024-02-03 23:30', '天泽履', 6],
    // 立春 2017-02-03 23:34. The day is 正月初八 already: 申 (9) + 1 + 8 = 18, then 酉 (10).
    ['2017-02-03 23:10', '泽火革', 1],
    ['2017-02-03 23:50', '火雷噬嗑', 2],
  ])('the year changes at 立春 itself: %s', (askTime, name, moving) => {
    const { benGua, movingPositions } = cast({ askTime });
    expect([benGua.name, movingPositions]).toEqual([name, [moving]]);
  });
});

describe('line relations', () => {
  // 地天泰 on a 午 day of the 寅 month, lines 1, 3 and 6 moving:
  // 子 寅 辰 丑 亥 酉, of which 子 turns into 寅, 辰 into 午 and 酉 into 寅.
  const chart = cast({
    askTime: '2024-02-12 10:30',
    method: 'MANUAL',
    yao: [9, 7, 9, 8, 8, 6],
  });

  it.each<[number, string]>([
    [1, '月建 日辰冲 二爻生 三爻克 四爻克合 五爻比和 六爻生'],
    [2, '月建比和 日辰 初爻生 三爻克 四爻克 五爻生合 六爻克'],
    [3, '月建克 日辰生 初爻克 二爻克 四爻比和 五爻克 六爻生合'],
    [6, '月建 日辰克 初爻生 二爻克 三爻生合 四爻生 五爻生'],
  ])('of line %i to month, day and the other lines', (pos, expected) => {
    const edges = relationsOf(chart, pos);
    expect(edges.map((edge) => edge.target.label + edge.relations.join('')).join(' ')).toBe(
      expected,
    );
  });

  it('刑 has a direction, 害 has none', () => {
    const unsettled = cast({ method: 'MANUAL', yao: [8, 7, 8, 7, 8, 7] }); // 寅 辰 午 酉 未 巳
    const between = (from: number, to: number): string[] | undefined =>
      relationsOf(unsettled, from).find((edge) => edge.target.pos === to)?.relations;
    expect([between(6, 1), between(1, 6)]).toEqual([
      ['刑', '害', '生'],
      ['害', '生'],
    ]);
  });

  it.each<[number, string[]]>([
    [1, ['生 out']],
    [2, []],
    [3, ['生 in']],
    [6, ['化绝 out', '克 out']],
  ])('of line %i to what it turns into', (pos, expected) => {
    const items = bianRelationsOf(chart, pos);
    expect(items.map((item) => `${item.type} ${item.direction}`)).toEqual(expected);
  });
});

describe('the facts text', () => {
  it('is written line by line', () => {
    expect(buildLiuYaoFacts(cast({}), { showNaYin: true })).toBe(FACTS);
  });

  it('needs no list of moving lines and no 旬空, which older charts lack', () => {
    // Both fields are taken out and the text must stay the same: the moving line comes from the
    // flags in `yaoList`, and 寅卯 from the day 甲辰.
    const { movingPositions: _, timeInfo, ...stored } = cast({});
    const { xunKong: __, ...time } = timeInfo;
    const older = { ...stored, timeInfo: time } as LiuYaoChart;
    expect(buildLiuYaoFacts(older, { showNaYin: true })).toBe(FACTS);
  });

  it('leaves out what a static or an older chart does not have', () => {
    // Six times 7 is 乾为天 without a moving line, so there is no 变卦, and no 六亲 is missing.
    const chart = cast({ method: 'MANUAL', yao: [7, 7, 7, 7, 7, 7], question: '行人' });
    // JSON leaves out keys that are undefined, so the copy has no `shenSha` at all.
    const stored = JSON.parse(JSON.stringify({ ...chart, shenSha: undefined }));
    const text = buildLiuYaoFacts(stored);
    expect(text).toContain('占问：行人');
    expect(text).toContain('动爻：无（静卦）');
    expect(text).not.toMatch(/【变卦】|【神煞】|缺失六亲|伏神/);
  });
});

/**
 * The columns are separated by ideographic spaces, some of them at the end of a line, and an
 * editor that trims line ends would break the comparison. The constant can stand below its tests
 * because their bodies run after the module has loaded.
 */
const FACTS = `【起卦信息】
占问：（未填写）
起卦时间：2024-02-10 10:30（农历 正月初一）
四柱：甲辰 丙寅 甲辰 己巳
月建：寅　日辰：辰　旬空：寅卯
起卦方式：时间起卦
动爻：初爻

【本卦】山风蛊（巽宫·归魂，宫五行木）
六神　六亲纳甲　爻象　标记
玄武　兄弟丙寅(炉中火)　━━━━━　应 旬空
白虎　父母丙子(涧下水)　━━　━━　　[伏神 子孙辛巳]
螣蛇　妻财丙戌(屋上土)　━━　━━　
勾陈　官鬼辛酉(石榴木)　━━━━━　世
朱雀　父母辛亥(钗钏金)　━━━━━　
青龙　妻财辛丑(壁上土)　━━　━━　×动　→ 变 父母甲子(阳)

【变卦】山天大畜（艮宫·二世）
六亲纳甲　爻象　标记（变卦六亲按本卦宫配）
（静爻）
（静爻）
（静爻）
（静爻）
（静爻）
父母甲子　━━━━━　

【神煞】
日干系：天乙贵人丑未 禄神寅 羊刃卯 文昌巳
日支系：驿马寅 咸池酉 华盖辰 将星子 劫煞巳 灾煞午
月支系：月德丙 天德丁 天医丑
卦体系：世身子 卦身寅

【结构摘要】
卦中六亲：妻财、父母、官鬼、兄弟
缺失六亲（以伏神论）：子孙（子女下属/平安/医药之事）
伏神：五爻伏 子孙辛巳
世爻：三爻 官鬼辛酉（囚）
应爻：六爻 兄弟丙寅（旺）
卦级关系：本卦非合非冲　变卦非合非冲`;
