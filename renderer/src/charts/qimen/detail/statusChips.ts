/*
 * Builds the row of chips at the top of the palace detail, in a fixed order from the name to the
 * lodging of the centre. The first six chips are present for each palace; strength, spirit and
 * lodging are added only when they apply.
 */
import {
  configOf,
  MEN_WUXING,
  monthOf,
  type PalaceDetail,
  type QimenChart,
  type QimenPalace,
  type QimenPlateConfig,
  starWuXingOf,
  wangShuaiWord,
} from '@vondrel/qimen';
import { joinParts } from '../relations/relationTexts';

interface StatusChip {
  text: string;
  look?: 'name' | 'warning';
  title?: string;
}

const CENTER_CHIP: ReadonlyMap<string, string> = new Map([
  ['gen8', '中宫寄艮8'],
  ['yin_yang', '中宫寄宫随阴阳遁'],
  ['none', '中宫不寄'],
]);

/** 坎1 */
export const shortNameOfPalace = ({ gua, gong }: Pick<QimenPalace, 'gua' | 'gong'>) => gua + gong;

/** Short labels for the state of a palace. */
export function statusChipsOf(
  chart: QimenChart,
  detail: PalaceDetail,
  config: QimenPlateConfig | undefined,
  showWangShuai: boolean,
): StatusChip[] {
  const { gong: palace, patterns } = detail;
  const { gong, element, zhi, maXing, shen } = palace;
  const mark = (name: string, holds: boolean) => ({ text: name + (holds ? '✓' : '×') });
  // 伏吟 and 反吟 belong to the whole board and not to this palace, so the chip of omens gets a suffix
  // that says so.
  const isOfBoard = patterns.some(({ type }) => type === '伏吟' || type === '反吟');
  const omens = patterns.map(({ label }) => label).join('·') || '无';
  // Only the settings listed in CENTER_CHIP give a chip, so the default lodging stays silent. On a
  // 飞盘 board this is false and the chip is left out.
  const center = chart.dish !== 'FEIPAN' && CENTER_CHIP.get(config?.centerGong ?? '');
  return [
    { text: joinParts([shortNameOfPalace(palace), element, zhi?.join('')]), look: 'name' },
    mark('值符', palace.isZhiFu),
    mark('值使', palace.isZhiShi),
    mark('空亡', palace.kongWang),
    { text: maXing?.length > 0 ? `马星✓${maXing.join('')}` : '马星×' },
    { text: `凶象：${omens}${isOfBoard ? '（伏吟/反吟为盘级）' : ''}` },
    ...(showWangShuai ? [{ text: `旺衰：${wangShuaiOf(chart, palace)}` }] : []),
    ...(shen && gong !== 5
      ? [{ text: shen, title: '八神：不论五行、不连线，只作吉凶/性情标签' }]
      : []),
    ...(center
      ? [{ text: center, look: 'warning' as const, title: '中宫寄宫口径（非默认）' }]
      : []),
  ];
}

function wangShuaiOf(chart: QimenChart, { men, xing }: QimenPalace): string {
  // The strength of door and star is judged against the element of the month, under the board's
  // own rules and not those of the tab.
  const month = monthOf(chart)?.wuXing;
  const config = configOf(chart, null);
  const door = wangShuaiWord('door', MEN_WUXING.get(men ?? ''), month, config);
  const star = wangShuaiWord('star', starWuXingOf(xing), month, config);
  // A missing word drops out with its label, and the dash appears only when both are missing.
  return [door && `门${door}`, star && `星${star}`].filter(Boolean).join(' / ') || '—';
}
