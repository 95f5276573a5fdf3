export type StudySystem = 'ziwei' | 'bazi' | 'liuyao' | 'qimen';

interface StudySystemOption {
  key: StudySystem;
  label: string;
  short: string;
  hint: string;
}

export const STUDY_SYSTEMS: readonly [StudySystemOption, ...StudySystemOption[]] = [
  {
    key: 'ziwei',
    label: '紫微斗数',
    short: '紫微',
    hint: '以紫微斗数口径解读：宫位 / 星曜 / 四化（三合·四化·飞星三种盘型）',
  },
  {
    key: 'bazi',
    label: '八字命理',
    short: '八字',
    hint: '以子平八字口径解读：四柱 / 十神 / 藏干 / 五行分布 / 大运流年',
  },
  {
    key: 'liuyao',
    label: '六爻纳甲',
    short: '六爻',
    hint: '以纳甲筮法口径解读：卦象 / 六亲 / 六神 / 世应 / 动变 / 神煞（盘面为卦象全文）',
  },
  {
    key: 'qimen',
    label: '奇门遁甲',
    short: '奇门',
    hint: '以时家奇门口径解读（盘型以盘面为准）：九宫 / 八门 / 九星 / 八神 / 三奇六仪 / 克应（盘面为盘面事实全文）',
  },
];

/** Unknown values count as Zi Wei. */
export const normalizeStudySystem = (value: unknown): StudySystem => studySystemOption(value).key;

export const studySystemOption = (key: unknown): StudySystemOption =>
  STUDY_SYSTEMS.find((option) => option.key === key) ?? STUDY_SYSTEMS[0];

/** The system of a book or a skill by its category in the catalogue; undefined for others. */
export const systemOfCategory = (category: string | null | undefined): StudySystem | undefined =>
  STUDY_SYSTEMS.find(({ key }) => key === category?.trim().toLowerCase())?.key;

/**
 * True for the charts of a person. The other systems are cast for one question, and their charts
 * are sent as text.
 */
export const isPersonSystem = (system: StudySystem): boolean =>
  system === 'ziwei' || system === 'bazi';
