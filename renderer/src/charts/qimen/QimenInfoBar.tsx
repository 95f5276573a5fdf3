/*
 * Lays out the facts of a cast board as labelled pairs in three groups: date and solar term,
 * pillars and casting method, duty star and door with horses and voids. Most values are read
 * straight from the chart, while the horses and voids arrive ready-made in `marks`. Parts absent
 * from an old board end up as empty text or a dash.
 */
import { dishLabel, juMethodLabel, type QimenChart, xunShouOf } from '@vondrel/qimen';
import type { ReactNode } from 'react';
import type { FooterMarks } from './footerMarks';
import { GanZhi } from './GanZhi';
import './infoBar.css';

interface QimenInfoBarProps {
  /** An old saved board may lack some fields. */
  chart: QimenChart;
  /**
   * Must belong to the same chart, since the bar shows both side by side without comparing them.
   */
  marks: FooterMarks;
  wuxingColor?: boolean;
}

/** The facts of a board: its moment, its bureau, its duty star and door. */
export function QimenInfoBar({ chart, marks, wuxingColor = true }: QimenInfoBarProps) {
  const { applied, ju, zhiFuZhiShi } = chart;
  const timeInfo: Partial<QimenChart['timeInfo']> = chart.timeInfo ?? {};
  // The empty defaults keep `undefined` out of the joined texts. For 旬首 the two parts are joined
  // before `||` is applied, so the dash appears only if both are empty.
  const { solar = '', lunar, hourGanZhi = '' } = timeInfo;
  const pillars = [
    ['年', timeInfo.yearGanZhi],
    ['月', timeInfo.monthGanZhi],
    ['日', timeInfo.dayGanZhi],
    ['时', hourGanZhi],
  ] as const;
  // A label 时 with the text 申酉 becomes 时申酉.
  const kong = marks.kongByPillar.map(({ label, text }) => label + text);
  return (
    <dl className="bar hue-text selectable qm-info">
      <div>
        <Fact label="日期">{solar + (lunar ? `（${lunar}）` : '')}</Fact>
        {timeInfo.jieQi && <Fact label="节气">{jieQiText(timeInfo)}</Fact>}
      </div>
      <div>
        <Fact label="四柱">
          {pillars.map(([label, gz = '']) => (
            <span key={label} className="qm-pillar">
              <small>{label}</small>
              <GanZhi gz={gz} colored={wuxingColor} />
            </span>
          ))}
        </Fact>
        <Fact label="旬首">{xunShouOf(hourGanZhi) + (chart.xunShou ?? '') || '—'}</Fact>
        <Fact label="局">{ju?.label}</Fact>
        <Fact label="取局法">{juMethodLabel(applied?.juMethod)}</Fact>
        <Fact label="排盘方法">{dishLabel(chart.dish, chart.yinPan)}</Fact>
      </div>
      <div>
        <Fact label="值符">{zhiFuZhiShi?.xing}</Fact>
        <Fact label="值使">{zhiFuZhiShi?.men}</Fact>
        <Fact label="马星">{marks.maText || '—'}</Fact>
        <Fact label="空亡">{kong.join(' ') || '—'}</Fact>
      </div>
    </dl>
  );
}

function Fact({ label, children }: { label: string; children: ReactNode }) {
  return (
    <span className="qm-fact">
      <dt>{label}</dt>
      <dd>{children}</dd>
    </span>
  );
}

function jieQiText(timeInfo: Partial<QimenChart['timeInfo']>): string {
  const { jieQi = '', jieQiTime, daysFromJieQi } = timeInfo;
  // Cuts off the first five characters, the year and its hyphen: `2026-02-04 04:02` would be shown
  // as `02-04 04:02`.
  const moment = jieQiTime ? ` ${jieQiTime.slice(5)}` : '';
  // The type is tested instead of the truth of the value, so that 0 days is still shown.
  const days = typeof daysFromJieQi === 'number' ? ` · 距交节 ${daysFromJieQi} 天` : '';
  return jieQi + moment + days;
}
