import { useEffect, useMemo, useState } from 'react';
import type { PersonInput } from '../../birth/types';
import type { Settings } from '../../settings/types';
import { type StudyHoverEvent, useStudyHover } from '../useStudyHover';
import { reportError } from '../../lib/reportError';
import { useClock } from '../../lib/useClock';
import { todayText } from '../personFacts';
import { BaziRelationChart } from './BaziRelationChart';
import { type LuckMonth, luckOf, type LuckPicks, monthOfPicks, picksOfMonth } from './luck';
import { LuckStrip } from './LuckStrip';
import { PillarTable } from './PillarTable';
import { type BaziChart, readBazi } from './readBazi';
import { type BaziCellTarget, type BaziStudyTarget, studyKeyOf } from './targets';
import './panel.css';

export interface BaziPanelProps {
  person: PersonInput;
  settings?: Settings;
  /** The luck to show first; today's by default. */
  startLuck?: LuckMonth | undefined;
  /** Called with what the user picks, and with undefined when the user returns to today. */
  onLuck?: (picked: LuckMonth | undefined) => void;
  studyOn?: boolean;
  onStudyHover?: (event: StudyHoverEvent<BaziStudyTarget>) => void;
  onStudyProbe?: () => void;
}

const NO_SETTINGS: Settings = {};

/** The body of a BaZi chart: relations, pillars and luck of one birth. */
export function BaziPanel(props: BaziPanelProps) {
  const { person, settings = NO_SETTINGS, startLuck, onLuck, ...study } = props;
  const [today, setToday] = useState(() => new Date());
  // A chart may stay open past midnight.
  const day = useClock(todayText);
  if (day !== todayText(today)) setToday(() => new Date());
  const [chart, error] = useMemo(() => {
    try {
      return [readBazi(person, settings, today), null];
    } catch (thrown) {
      return [null, thrown];
    }
  }, [person, settings, today]);
  useEffect(() => {
    if (error) reportError('八字无法排出', error);
  }, [error]);
  // A picked 流月 stays when the birth or the settings change. Without one, today's luck is shown.
  const [picked, setPicked] = useState(startLuck);
  const pick = (next: LuckMonth | undefined) => {
    setPicked(next);
    onLuck?.(next);
  };
  const handleToToday = () => {
    setToday(new Date());
    pick(undefined);
  };
  return (
    <div className="bazi-panel">
      {chart ? (
        <Body
          chart={chart}
          byClock={typeof person.longitude === 'number'}
          picks={(picked && picksOfMonth(chart.yun, picked)) ?? chart.current}
          onPick={(picks) => pick(monthOfPicks(chart.yun, picks))}
          onToday={handleToToday}
          {...study}
        />
      ) : (
        <p className="bazi-refused">
          历法中没有这个出生时间，排不出八字。请核对出生日期后重新添加。
        </p>
      )}
    </div>
  );
}

interface BodyProps extends Pick<BaziPanelProps, 'studyOn' | 'onStudyHover' | 'onStudyProbe'> {
  chart: BaziChart;
  /**
   * Whether to say that this chart uses clock time, because the person's other charts use true
   * solar time.
   */
  byClock: boolean;
  picks: LuckPicks;
  onPick: (picks: LuckPicks) => void;
  onToday: () => void;
}

function Body({
  chart,
  byClock,
  picks,
  onPick,
  onToday,
  studyOn = false,
  onStudyHover,
  onStudyProbe,
}: BodyProps) {
  const { ec, yun, pillarCols, decades } = chart;
  const luck = useMemo(() => luckOf(ec, yun, picks), [ec, yun, picks]);
  const hover = useStudyHover<BaziCellTarget, BaziCellTarget>(
    studyOn,
    // Not told when the pointer leaves a cell: the pop-up stays until the pointer rests on another
    // one.
    onStudyHover && ((event) => event && onStudyHover(event)),
    onStudyProbe,
    { resolve: (_, target) => target, keyOf: studyKeyOf },
  );
  const { dyIdx, lnIdx, lyIdx } = picks;
  return (
    <div className="bazi-body">
      <BaziRelationChart
        gans={chart.gans}
        zhis={chart.zhis}
        studyOn={studyOn}
        onStudyHover={onStudyHover}
        onStudyProbe={onStudyProbe}
      />
      <div className="bazi-card bazi-pillars">
        <PillarTable
          columns={[...pillarCols, ...luck.columns]}
          hover={studyOn ? hover : undefined}
        />
      </div>
      <div className="bazi-info">
        <span>
          起运 {chart.startSolar.toYmd()} · {yun.isForward() ? '顺排' : '逆排'}
        </span>
        <span>年龄 {chart.age}</span>
        {byClock && <span>按钟表时间</span>}
        {/* The Zi Wei board has its own rule for 晚子时 and may show the other day. */}
        {ec.getLunar().getHour() === 23 && (
          <span>晚子时视为{ec.getSect() === 1 ? '次日' : '当日'}</span>
        )}
        <button type="button" className="btn" onClick={onToday}>
          ◎ 回到今天
        </button>
      </div>
      <div className="bazi-card bazi-luck">
        <LuckStrip
          title="大运"
          cells={decades}
          slots={10}
          picked={dyIdx}
          onPick={(i) => onPick({ dyIdx: i, lnIdx: 0, lyIdx: 0 })}
        />
        <LuckStrip
          title="流年"
          cells={luck.years}
          slots={10}
          picked={lnIdx}
          onPick={(i) => onPick({ dyIdx, lnIdx: i, lyIdx: 0 })}
          empty="出生当年起运，没有小运"
        />
        <LuckStrip
          title="流月"
          cells={luck.months}
          slots={12}
          picked={lyIdx}
          onPick={(i) => onPick({ dyIdx, lnIdx, lyIdx: i })}
        />
      </div>
    </div>
  );
}
