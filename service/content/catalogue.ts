/** A product that the service offers. */
export interface CatalogueItem {
  /**
   * Decides which list shows the product, because `productsOf` filters by it. For ENTRY the number
   * of entries is also read from the published pack.
   */
  assetType: 'BOOK' | 'ENTRY' | 'SKILL';
  /** Also the id of its pack, or of its skill bundle. */
  assetId: string;
  /**
   * Shown in the product lists. A book's table of contents takes its name from the pack's content
   * instead, so a renamed book needs the change in both places.
   */
  name: string;
  /**
   * Required here, but products that tests add have none, so lists must cope without it.
   */
  subtitle: string;
  /** Markdown. */
  intro: string;
  /**
   * Without one, the product is listed under OTHER with the label 其他, as `jiugong_tushuo` is. The
   * type admits only keys of `CATEGORIES`, so a misspelt code fails the type check.
   */
  category?: Category;
  /**
   * Must be raised when the texts change, because applications only download a pack whose version
   * differs.
   */
  version: string;
  /** How many charts a skill needs. */
  minCharts?: number;
  /** Every new account owns it. */
  isGift?: boolean;
}

/**
 * The order of the keys is the order in which `productPage` lists the categories. It adds OTHER at
 * the end itself and skips categories without products of the kind: the books below give ZIWEI,
 * BAZI, LIUYAO, DALIUREN and OTHER with one each, but no QIMEN.
 */
export const CATEGORIES = {
  ZIWEI: '紫微斗数',
  BAZI: '八字',
  QIMEN: '奇门',
  LIUYAO: '六爻',
  DALIUREN: '大六壬',
};

/**
 * Derived from the keys above, so a new category needs only a line there.
 */
type Category = keyof typeof CATEGORIES;

/**
 * Lists keep this order within each kind, and added products follow after it, so moving an item
 * can move it to another page. Packs are looked up by `assetId` alone, without the kind, so an id
 * must be unique across books, entries and skills. Numbers in the texts, such as the sixty entries
 * of `ziwei_yaoyi`, are plain words: they don't follow the pack, whereas `entryCount` does.
 */
export const CATALOGUE: readonly CatalogueItem[] = [
  {
    assetType: 'BOOK',
    assetId: 'zhouyi',
    name: '周易',
    subtitle: '六十四卦经文，附彖传、象传与乾坤文言',
    intro: `六十四卦，一卦一章：先卦辞、彖传与大象，后六爻爻辞与小象，乾、坤两卦另附文言。

断六爻的人多从纳甲入手，经文放久了便生疏。得了一卦，不妨先翻到这一章，把卦辞与动爻的爻辞读一遍，再回头看世应用神。`,
    category: 'LIUYAO',
    version: '1.0',
    isGift: true,
  },
  {
    assetType: 'BOOK',
    assetId: 'ziwei_dupan',
    name: '斗数读盘次第',
    subtitle: '拿到一张命盘，先看哪里，后看哪里',
    intro: `三章讲一件事：**读盘的先后**。

1. 先定格局：命宫、身宫与三方四正
2. 再看四化：力量从哪里来，落到哪里去
3. 后看行运：大限、流年怎样引动本命

适合已经认得十四主星、却不知从何说起的读者。`,
    category: 'ZIWEI',
    version: '1.0',
    isGift: true,
  },
  {
    assetType: 'BOOK',
    assetId: 'bazi_rumen',
    name: '八字入门四讲',
    subtitle: '从四柱到用神，四讲走完一遍',
    intro: `写给第一次看八字的人。四讲依次是：

- 四柱与干支
- 月令与旺衰
- 十神
- 格局与用神

每讲都带一个可以自己排出来对照的例子。`,
    category: 'BAZI',
    version: '1.0',
  },
  {
    assetType: 'BOOK',
    assetId: 'jiugong_tushuo',
    name: '九宫八卦图说',
    subtitle: '洛书、先天与后天，一图一说',
    intro: `术数诸家共用的几张底图：洛书九宫、先天八卦、后天八卦，以及星门在九宫里飞布的路线。每图一说，读完可以合上书自己画出来。`,
    version: '1.1',
  },
  {
    assetType: 'BOOK',
    assetId: 'liuren_keshi',
    name: '大六壬课式入门',
    subtitle: '天地盘、四课、三传（整理中）',
    intro: `正文整理中，目录与内容将陆续发布。`,
    category: 'DALIUREN',
    version: '',
  },
  {
    assetType: 'ENTRY',
    assetId: 'ziwei_yaoyi',
    name: '斗数要义六十条',
    subtitle: '星曜、宫位、四化与格局，一条一义',
    intro: `六十条短词条：十四主星、辅佐煞曜、十二宫、四化、常见格局与读盘的规矩。能引原文处都附《太微赋》《骨髓赋》的原句。

在 AI 研习里引用它，回答会先取与问题相关的几条。`,
    category: 'ZIWEI',
    version: '1.0',
    isGift: true,
  },
  {
    assetType: 'ENTRY',
    assetId: 'zpzq_jingyao_1',
    name: '子平精要',
    subtitle: '十干、十二支、十神与十二长生',
    intro: `四十六条：十干附《滴天髓》，地支附《释名》，十神、十二长生与生克合冲附子平诸书的原文。

装好以后，在八字盘上指着一个字，释义下面就会出现对应的词条。`,
    category: 'BAZI',
    version: '1.0',
  },
  {
    assetType: 'ENTRY',
    assetId: 'qimen_keying',
    name: '十干克应',
    subtitle: '天盘干加地盘干，八十一格',
    intro: `天盘九干加临地盘九干，共八十一格，逐格列出格名、吉凶与所主。查一宫的克应，或让 AI 依格论事，都用得上。`,
    category: 'QIMEN',
    version: '1.0',
  },
  {
    assetType: 'ENTRY',
    assetId: 'liuyao_qianjin',
    name: '千金赋选解',
    subtitle: '断卦的十四句口诀',
    intro: `《黄金策》开篇的《总断千金赋》是六爻断法的总纲。这里选出最常用的十四句，逐句说明怎样落到卦里。`,
    category: 'LIUYAO',
    version: '1.0',
    isGift: true,
  },
  {
    assetType: 'ENTRY',
    assetId: 'qimen_menxing',
    name: '八门九星',
    subtitle: '门主人事，星主天时',
    intro: `八门与九星各自的本宫、五行与所宜，共十七条。`,
    category: 'QIMEN',
    version: '1.0',
  },
  {
    assetType: 'ENTRY',
    assetId: 'ziwei_geju',
    name: '斗数格局十二则',
    subtitle: '成格的条件，破格的缘由',
    intro: `十二个常被提起的格局。每则都写明**要见什么、怕见什么**，免得见名便喜。`,
    category: 'ZIWEI',
    version: '1.0',
  },
  {
    assetType: 'ENTRY',
    assetId: 'liuren_tianjiang',
    name: '十二天将',
    subtitle: '大六壬十二将的性情与所主',
    intro: `从贵人到天后，十二天将各一条：所属干支、性情与所主之事。`,
    category: 'DALIUREN',
    version: '1.0',
  },
  {
    assetType: 'SKILL',
    assetId: 'ziwei_liubu',
    name: '斗数六步读盘',
    subtitle: '先格局，后四化，再谈具体的事',
    intro: `按六步读一张紫微命盘：定题、看命身、看三方四正、看四化、看行运、收成结论。每个判断都要指出盘上的依据，没有依据的话不说。`,
    category: 'ZIWEI',
    version: '1.0',
    minCharts: 1,
    isGift: true,
  },
  {
    assetType: 'SKILL',
    assetId: 'ziwei_hecan',
    name: '双盘合参',
    subtitle: '两张命盘对着看，讲相处而不判离合',
    intro: `把两张紫微命盘放在一起，看彼此怎样看待对方、在哪里省力、在哪里费力。适用于伴侣、亲子与合伙人。`,
    category: 'ZIWEI',
    version: '1.0',
    minCharts: 2,
    isGift: true,
  },
  {
    assetType: 'SKILL',
    assetId: 'bazi_quyong',
    name: '八字取用五步',
    subtitle: '月令、旺衰、格局、用神、行运',
    intro: `从月令出发，一步一步推到用神，再拿行运去验。旺衰在两可之间时，会把两种看法都写出来。`,
    category: 'BAZI',
    version: '1.0',
    minCharts: 1,
  },
  {
    assetType: 'SKILL',
    assetId: 'liuyao_duangua',
    name: '六爻断卦',
    subtitle: '一事一卦，从用神断到应期',
    intro: `先问清所占何事，再取用神，看月建日辰与动爻，最后才谈应期。`,
    category: 'LIUYAO',
    version: '1.0',
    minCharts: 1,
  },
];
