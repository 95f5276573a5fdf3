/**
 * Holds the exam questions, each with its options and the letters of the right ones. The options
 * come in three shapes: a list, an object keyed by letter, or one text with a line per option.
 * Letters follow position, so for `甲\n乙\n丙\n庚` the answer `A,C,D` means 甲, 丙 and 庚. Some lists
 * write the letter into the text too, as in `A. 立夏` or `A、乙`, and there it must match the
 * position. `questions.test.ts` checks the form of the answers, but not whether they are true.
 */
export interface ExamItem {
  /**
   * The exam to which the question belongs. There is no `L4` here, although a sample researcher in
   * `shape.ts` may have that level.
   */
  level: 'L1' | 'L2' | 'L3';
  /**
   * Also the label that the test prints when a question fails, so a distinct title makes the
   * faulty entry easy to find.
   */
  title: string;
  /** In one of the forms that the service may send. A text has one option per line. */
  options: readonly string[] | Readonly<Record<string, string>> | string;
  /** One letter, or several joined by commas. */
  answer: string;
}

/**
 * Grouped by level, from L1 to L3, with four options in each question. When you add or reorder
 * options, adapt `answer` as well: its letters must be in ascending order, joined by commas
 * without spaces, and at least one option must stay wrong. Options within a question must differ,
 * because the test counts distinct texts: with one repeated, only A to C remain and an answer of
 * `D` fails. Write the keys of an object as A, B, C, D in that order, since the test goes by the
 * position of the values and not by the keys. Keep the mixed shapes, which exercise each form that
 * `options` allows.
 */
export const QUESTIONS: readonly ExamItem[] = [
  {
    level: 'L1',
    title: '紫微斗数的十二宫从命宫排起，接着是哪一宫？',
    options: ['父母宫', '兄弟宫', '夫妻宫', '福德宫'],
    answer: 'B',
  },
  {
    level: 'L1',
    title: '命宫的对宫是哪一宫？',
    options: ['官禄宫', '财帛宫', '迁移宫', '田宅宫'],
    answer: 'C',
  },
  {
    level: 'L1',
    title: '天府的对宫，一定坐着哪颗主星？',
    options: { A: '贪狼', B: '破军', C: '天相', D: '七杀' },
    answer: 'D',
  },
  {
    level: 'L1',
    title: '甲年生人，化忌的是哪颗星？',
    options: ['太阳', '廉贞', '武曲', '破军'],
    answer: 'A',
  },
  {
    level: 'L1',
    title: '下列天干，哪些属阳？',
    options: '甲\n乙\n丙\n庚',
    answer: 'A,C,D',
  },
  {
    level: 'L1',
    title: '六十甲子里，癸酉的下一个是？',
    options: ['壬申', '甲申', '乙亥', '甲戌'],
    answer: 'D',
  },
  {
    level: 'L1',
    title: '哪一支与子相冲？',
    options: ['丑', '卯', '午', '酉'],
    answer: 'C',
  },
  {
    level: 'L1',
    title: '寅、午、戌三合，合成哪一局？',
    options: { A: '火局', B: '水局', C: '木局', D: '金局' },
    answer: 'A',
  },
  {
    level: 'L1',
    title: '日主甲木，见庚金是哪个十神？',
    options: ['正官', '七杀', '偏财', '偏印'],
    answer: 'B',
  },
  {
    level: 'L1',
    title: '日主甲木，见己土是哪个十神？',
    options: ['食神', '偏财', '正财', '劫财'],
    answer: 'C',
  },
  {
    level: 'L1',
    title: '八字的年柱，从哪个节气起换新的一年？',
    options: '冬至\n立春\n雨水\n惊蛰',
    answer: 'B',
  },
  {
    level: 'L1',
    title: '八字的午月，从哪个节气开始？',
    options: ['A. 立夏', 'B. 小满', 'C. 夏至', 'D. 芒种'],
    answer: 'D',
  },
  {
    level: 'L1',
    title: '下卦为震，上卦为坎，是哪一卦？',
    options: ['水雷屯', '雷水解', '山水蒙', '风雷益'],
    answer: 'A',
  },
  {
    level: 'L1',
    title: '“潜龙，勿用”是哪一卦的爻辞？',
    options: ['坤卦', '屯卦', '乾卦', '需卦'],
    answer: 'C',
  },
  {
    level: 'L1',
    title: '爻题“六二”说的是哪一爻？',
    options:
      '从上往下第二爻，阴爻\n从下往上第二爻，阴爻\n从下往上第二爻，阳爻\n从下往上第六爻，阳爻',
    answer: 'B',
  },
  {
    level: 'L1',
    title: '世爻在初爻，应爻在第几爻？',
    options: ['三爻', '五爻', '上爻', '四爻'],
    answer: 'D',
  },
  {
    level: 'L1',
    title: '奇门的“三奇”，是下列哪几个天干？',
    options: ['A、乙', 'B、丙', 'C、丁', 'D、戊'],
    answer: 'A,B,C',
  },
  {
    level: 'L1',
    title: '洛书九宫里，坎宫是几宫？',
    options: ['一宫', '三宫', '六宫', '九宫'],
    answer: 'A',
  },
  {
    level: 'L1',
    title: '下列地支，哪些五行属土？',
    options: { A: '寅', B: '丑', C: '酉', D: '辰' },
    answer: 'B,D',
  },
  {
    level: 'L1',
    title: '奇门八门里，哪两门五行属土？',
    options: ['休门', '生门', '死门', '景门'],
    answer: 'B,C',
  },

  {
    level: 'L2',
    title: '丙年生人的四化，下列哪些正确？',
    options: ['天同化禄', '天机化权', '太阳化忌', '文昌化科'],
    answer: 'A,B,D',
  },
  {
    level: 'L2',
    title: '起月柱用五虎遁。甲年的寅月，月柱是什么？',
    options: ['甲寅', '戊寅', '丙寅', '壬寅'],
    answer: 'C',
  },
  {
    level: 'L2',
    title: '起时柱用五鼠遁。乙日的子时，时柱是什么？',
    options: { A: '甲子', B: '丙子', C: '戊子', D: '庚子' },
    answer: 'B',
  },
  {
    level: 'L2',
    title: '甲子旬里，哪两支落空亡？',
    options: '子\n丑\n戌\n亥',
    answer: 'C,D',
  },
  {
    level: 'L2',
    title: '紫微与天府同宫，只会在哪两宫？',
    options: ['寅宫', '巳宫', '申宫', '亥宫'],
    answer: 'A,C',
  },
  {
    level: 'L2',
    title: '地支巳里，藏着下列哪几个天干？',
    options: ['壬', '丙', '戊', '庚'],
    answer: 'B,C,D',
  },
  {
    level: 'L2',
    title: '占得乾为天，从初爻到上爻，依次纳哪六支？',
    options: ['寅辰午申戌子', '未巳卯丑亥酉', '丑亥酉未巳卯', '子寅辰午申戌'],
    answer: 'D',
  },
  {
    level: 'L2',
    title: '天风姤在八宫里是哪一卦？',
    options: '乾宫一世卦\n乾宫二世卦\n巽宫一世卦\n巽宫归魂卦',
    answer: 'A',
  },
  {
    level: 'L2',
    title: '乾宫的归魂卦是哪一卦？',
    options: ['火地晋', '天火同人', '火天大有', '山地剥'],
    answer: 'C',
  },
  {
    level: 'L2',
    title: '奇门里，甲申旬的旬首遁在哪一仪？',
    options: { A: '戊', B: '庚', C: '己', D: '辛' },
    answer: 'B',
  },
  {
    level: 'L2',
    title: '冬至上元，时家奇门用哪一局？',
    options: ['阳遁七局', '阴遁九局', '阴遁三局', '阳遁一局'],
    answer: 'D',
  },
  {
    level: 'L2',
    title: '“履霜，坚冰至”，见微而知著。它出自哪一爻？',
    options: ['坤卦初六', '坤卦上六', '复卦初九', '剥卦初六'],
    answer: 'A',
  },

  {
    level: 'L3',
    title: '命宫干支为丙寅，是哪一局？第一个大限从几岁起？',
    options: ['水二局，两岁起', '木三局，三岁起', '金四局，四岁起', '火六局，六岁起'],
    answer: 'D',
  },
  {
    level: 'L3',
    title: '水二局，农历初一日生，紫微、天府各在哪一宫？',
    options: ['紫微在子，天府在辰', '紫微在丑，天府在卯', '紫微、天府都在寅', '紫微在卯，天府在丑'],
    answer: 'B',
  },
  {
    level: 'L3',
    title: '身宫可能与下列哪些宫同宫？',
    options: { A: '福德宫', B: '田宅宫', C: '官禄宫', D: '子女宫' },
    answer: 'A,C',
  },
  {
    level: 'L3',
    title: '癸年生人，禄存在子。擎羊、陀罗各在哪一宫？',
    options: '擎羊在亥，陀罗在丑\n擎羊在丑，陀罗在寅\n擎羊在丑，陀罗在亥\n擎羊在寅，陀罗在戌',
    answer: 'C',
  },
  {
    level: 'L3',
    title: '占失物得天风姤，六爻里没有妻财。妻财伏在第几爻之下？',
    options: ['初爻', '二爻', '三爻', '五爻'],
    answer: 'B',
  },
  {
    level: 'L3',
    title: '亥月占卦，用神属木。论月令，它是哪一种状态？',
    options: ['相', '旺', '休', '死'],
    answer: 'A',
  },
  {
    level: 'L3',
    title: '下列哪些是六冲卦？',
    options: ['乾为天', '地天泰', '天雷无妄', '雷天大壮'],
    answer: 'A,C,D',
  },
  {
    level: 'L3',
    title: '天盘庚落在哪一宫，是六仪击刑？刑在哪两支？',
    options: {
      A: '震三宫，子刑卯',
      B: '坤二宫，戌刑未',
      C: '离九宫，午午自刑',
      D: '艮八宫，申刑寅',
    },
    answer: 'D',
  },
  {
    level: 'L3',
    title: '问求职，取开门为用神。它落在哪些宫，是门迫？',
    options: '震三宫\n坤二宫\n巽四宫\n离九宫',
    answer: 'A,C',
  },
  {
    level: 'L3',
    title: '用神是丙奇，落在哪一宫便入墓？',
    options: ['坤二宫', '乾六宫', '艮八宫', '巽四宫'],
    answer: 'B',
  },
  {
    level: 'L3',
    title: '夏至中元起局，戊从几宫排起？六仪怎么布？',
    options: ['九宫起，逆布', '六宫起，逆布', '三宫起，逆布', '三宫起，顺布'],
    answer: 'C',
  },
  {
    level: 'L3',
    title: '占得困卦，动在六三：“困于石，据于蒺藜”。下一句是什么？',
    options: ['入于其宫，不见其妻', '来徐徐，困于金车', '入于幽谷，三岁不觌', '系用徽纆，寘于丛棘'],
    answer: 'A',
  },
];
