/** Zi Wei terms that the user can insert into a question. */
export const QUICK_TERMS: readonly { label: string; terms: readonly string[] }[] = [
  {
    label: '⊕星曜',
    terms: '紫微 天机 太阳 武曲 天同 廉贞 天府 太阴 贪狼 巨门 天相 天梁 七杀 破军'.split(' '),
  },
  {
    label: '⊕宫位',
    terms:
      '命宫 兄弟宫 夫妻宫 子女宫 财帛宫 疾厄宫 迁移宫 交友宫 官禄宫 田宅宫 福德宫 父母宫'.split(
        ' ',
      ),
  },
  { label: '⊕四化', terms: ['化禄', '化权', '化科', '化忌'] },
  {
    label: '⊕格局',
    terms:
      '杀破狼 紫府同宫 火贪格 铃贪格 阳梁昌禄 机月同梁 府相朝垣 日月并明 君臣庆会 金舆扶驾 天乙拱命 廉贞七杀'.split(
        ' ',
      ),
  },
];
