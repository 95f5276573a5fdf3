type Facts = Record<string, unknown>;

/** What an answer can say of one chart. */
export interface ChartSummary {
  name: string;
  /** Label and value, for a table. */
  rows: [label: string, value: string][];
  /** Numbers for a bar chart. */
  figures?: { title: string; counts: Record<string, number> };
}

interface Star {
  star: string;
  palace: string;
  sihua?: string;
}

interface Pillar {
  name: string;
  ganzhi: string;
  tenGod?: string;
}

/** Reads the facts of a chart as pages send them. Missing facts are left out. */
export function summaryOf(facts: object, name: string): ChartSummary {
  const given = facts as Facts;
  const called = typeof given.caseName === 'string' && given.caseName ? given.caseName : name;
  return given.bazi ? baziSummary(given.bazi as Facts, called) : ziweiSummary(given, called);
}

function ziweiSummary(facts: Facts, name: string): ChartSummary {
  const stars = listOf<Star>(facts.stars);
  const starsIn = (palace: string) =>
    stars
      .filter((one) => one.palace.replace(/宫$/, '') === palace)
      .map(({ star }) => star)
      .slice(0, 6)
      .join('、');
  const palaces = ['命', '夫妻', '财帛', '官禄', '迁移', '福德'];
  const counts = palaces.map((palace): [string, number] => [
    palace === '命' ? '命宫' : palace,
    stars.filter((one) => one.palace.replace(/宫$/, '') === palace).length,
  ]);
  return {
    name,
    rows: withValues([
      ['命宫星曜', starsIn('命')],
      ['官禄星曜', starsIn('官禄')],
      ['财帛星曜', starsIn('财帛')],
      [
        '生年四化',
        listOf<Star>(facts.sihua)
          .map(({ star, sihua, palace }) => `${star}化${sihua}在${palace}`)
          .join('、'),
      ],
      ['五行局', facts.wuxingju],
      ['当前大限', facts.currentDaxian],
    ]),
    figures: { title: '六宫星曜数', counts: Object.fromEntries(counts) },
  };
}

function baziSummary(bazi: Facts, name: string): ChartSummary {
  const pillars = listOf<Pillar>(bazi.pillars);
  return {
    name,
    rows: withValues([
      ['四柱', pillars.map(({ ganzhi }) => ganzhi).join(' ')],
      ['日主', bazi.rizhu],
      ['月令', bazi.yueling],
      ['十神', pillars.map(({ name: at, tenGod }) => `${at}${tenGod ?? ''}`).join('、')],
      ['当前大运', bazi.currentDayun],
      ['当前流年', bazi.currentLiunian],
    ]),
    figures: { title: '五行个数', counts: Object(bazi.wuxingCount) as Record<string, number> },
  };
}

/**
 * Reads material that was sent as text. In six-line cases and qimen boards each line begins with a
 * label; a passage from a book has no labels.
 */
export function summaryOfText(text: string, name: string): ChartSummary {
  const rows = text
    .split('\n')
    .map((line) => /^[【\s]*([^：】]{1,8})[：】]\s*(\S.*)$/.exec(line.trim()))
    .filter((match) => match !== null)
    .map(([, label = '', value = '']): [string, string] => [label, value.slice(0, 40)]);
  const passage: [string, string] = ['原文', text.replace(/\s+/g, ' ').trim().slice(0, 80)];
  return { name, rows: rows.length > 0 ? rows.slice(0, 6) : withValues([passage]) };
}

const listOf = <Item>(value: unknown) => (Array.isArray(value) ? (value as Item[]) : []);

const withValues = (rows: [string, unknown][]): [string, string][] =>
  rows.filter((row): row is [string, string] => typeof row[1] === 'string' && row[1] !== '');
