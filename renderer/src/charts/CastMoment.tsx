import { type LiuYaoChart, xunKongOf } from '@vondrel/liuyao';
import type { QimenChart } from '@vondrel/qimen';
import './castMoment.css';

/** The moment at which a stored board was cast: its day and month are needed to judge it. */
export function CastMoment({ chart }: { chart: LiuYaoChart | QimenChart }) {
  const { solar, lunar, yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi } = chart.timeInfo;
  const more = 'ju' in chart ? chart.ju.label : `旬空 ${xunKongOf(chart.timeInfo).join('')}`;
  const pillars = `${yearGanZhi}年 ${monthGanZhi}月 ${dayGanZhi}日 ${hourGanZhi}时`;
  return (
    <p className="selectable cast-moment">
      <span>{solar + (lunar ? `（${lunar}）` : '')}</span>
      <b>{pillars}</b>
      <span>{more}</span>
    </p>
  );
}
