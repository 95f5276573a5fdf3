/*
 * Turns one palace of a cast board into sentences and returns them with the edges between its
 * parts. The palace, the settings and the month are resolved once and the same values go to both,
 * so that notes and edge labels judge strength alike. A palace that is not on the board gives no
 * edges and a single note saying so.
 */
import {
  configOf,
  fanYinOf,
  fuYinOf,
  monthOf,
  palaceOf,
  type QimenMonth,
  starWuXingOf,
} from './board';
import { GAN_WUXING } from './ganZhi';
import { MEN_WUXING } from './keYing';
import { buildEdges } from './relations';
import type { PalaceRelations, QimenChart, QimenPalace, WangShuaiConfig } from './types';
import { wangShuaiWord } from './wangShuai';

/** 空亡 is only a mark, never a pattern of its own. */
export function kongWangNote(palace: QimenPalace): string {
  // The centre has no branches, so the dash stands in for an empty list.
  return `空亡：本宫地支 ${palace.zhi.join('/') || '—'} 落旬空（不为格，仅作提示）`;
}

function monthNote(
  palace: QimenPalace,
  config: WangShuaiConfig,
  month: QimenMonth | undefined,
): string | undefined {
  if (!month) return '月令：月柱干支缺失，本次无旺衰标签';
  const { wuXing } = month;
  // A part with no word is left out; when none has one, the whole note disappears rather than
  // ending in a bare colon.
  const words = [
    ['星', wangShuaiWord('star', starWuXingOf(palace.xing), wuXing, config)],
    ['门', wangShuaiWord('door', MEN_WUXING.get(palace.men ?? ''), wuXing, config)],
    ['天盘干', wangShuaiWord('gan', GAN_WUXING.get(palace.tianGan ?? ''), wuXing, config)],
    ['地盘干', wangShuaiWord('diGan', GAN_WUXING.get(palace.diGan ?? ''), wuXing, config)],
  ].flatMap(([label, word]) => (word ? [`${label}${word}`] : []));
  return words.length > 0 ? `月令 ${month.zhi}（${wuXing}）：${words.join(' / ')}` : undefined;
}

/** The state of a palace in sentences. */
export function palaceNotesOf(
  chart: QimenChart,
  palace: QimenPalace,
  config: WangShuaiConfig,
  month: QimenMonth | undefined,
): string[] {
  const { gua, gong, element, shen, maXing } = palace;
  const gongWord = wangShuaiWord('gong', element, month?.wuXing, config);
  const fuYin = fuYinOf(chart);
  const fanYin = fanYinOf(chart);
  // The notes come out in this order. Their texts are built even where the condition fails, so one
  // may contain an undefined value; the filter below drops it.
  const notes: [holds: unknown, note: string | undefined][] = [
    [true, monthNote(palace, config, month)],
    [gongWord, `宫位 ${gua}${gong}（${element}）：${gongWord}（已开启「宫位随月令旺衰」）`],
    [shen, `八神 ${shen}：不论五行，只作吉凶/性情标签`],
    [palace.kongWang, kongWangNote(palace)],
    [fuYin.xing, '伏吟（盘级）：九星各归本宫'],
    [fuYin.men, '伏吟（盘级）：八门各归本宫'],
    [fanYin.xing, '反吟（盘级）：九星落对冲宫'],
    [fanYin.men, '反吟（盘级）：八门落对冲宫'],
    [palace.isZhiFu, '值符落宫'],
    [palace.isZhiShi, '值使落宫'],
    [maXing.length > 0, `马星：${maXing.join('、')}`],
  ];
  return notes.flatMap(([holds, note]) => (holds && note ? [note] : []));
}

export function palaceRelationsOf(
  chart: QimenChart,
  gong: number,
  config?: WangShuaiConfig,
): PalaceRelations {
  const palace = palaceOf(chart, gong);
  if (!palace) return { gong, edges: [], notes: [`宫 ${gong} 不在盘内（盘面不完整）`] };
  const used = configOf(chart, config);
  const month = monthOf(chart);
  return {
    gong,
    edges: buildEdges(chart, palace, used, month),
    notes: palaceNotesOf(chart, palace, used, month),
  };
}
