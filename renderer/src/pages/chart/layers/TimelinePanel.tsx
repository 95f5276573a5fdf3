import { CharType } from '@vondrel/engine';
import { type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import { daxianYearsOf } from '../../../charts/ziwei/layers';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../../../charts/ziwei/types';
import { SideHead } from '../../../ui/SidePanel';
import {
  calLiunian,
  LIURI,
  liuriGanZhiList,
  LIUSHI,
  liushiGanZhiList,
  LIUYUE,
  liuyueGanZhiList,
  NO_DAY,
} from './ganZhi';
import { type PickedLayer, pickLayer } from './pickLayer';
import './timeline.css';

interface TimelinePanelProps {
  /** The natal chart of the tab. */
  chart: ChartData | null;
  layer?: LayerState;
  onLayerChange: (next: LayerState) => void;
  /** A folded panel stays in the page with no width, so that it can slide open. */
  folded?: boolean;
  /** Called when the user folds the panel. */
  onFold: () => void;
}

/** The picker of decades, years, months, days and hours beside the board. */
export function TimelinePanel({ folded = false, onFold, ...lists }: TimelinePanelProps) {
  return (
    <aside className={folded ? 'timeline-panel folded' : 'timeline-panel'}>
      {!folded && (
        <div className="timeline-body">
          <SideHead title="时间维度" closeLabel="收起时间面板（回右侧图标条）" onClose={onFold} />
          <LayerLists {...lists} />
        </div>
      )}
    </aside>
  );
}

function LayerLists({
  chart,
  layer = DEFAULT_LAYER,
  onLayerChange,
}: Pick<TimelinePanelProps, 'chart' | 'layer' | 'onLayerChange'>) {
  const { daxianIdx, liunianYear: year, liuyue: month, liuri: day, liushi: hour } = layer;
  const months = useMemo(() => liuyueGanZhiList(year), [year]);
  const days = useMemo(() => liuriGanZhiList(year, month), [year, month]);
  const hours = useMemo(() => liushiGanZhiList(year, month, day), [year, month, day]);

  const years = chart && daxianIdx !== null ? daxianYearsOf(chart, daxianIdx) : [];
  // Only 三合 reads days and hours.
  const isSanhe = chart?.panType === CharType.SANHE;
  const pick = (picked: PickedLayer) => (value: number) =>
    onLayerChange(pickLayer(layer, picked, value));

  return (
    <div className="timeline-sections">
      <Section
        title="大限"
        note="十年一大限"
        selected={daxianIdx}
        onPick={pick('daxian')}
        entries={[
          { value: -1, text: <DecadeText age="起限前" palace="(童限)" /> },
          ...(chart?.daxian ?? []).map(({ age, name, ganzhi }, value) => ({
            value,
            text: <DecadeText age={age} palace={`${name} ${ganzhi}`} />,
          })),
        ]}
      />
      {daxianIdx !== null && (
        <Section
          title="流年"
          openedBy={daxianIdx}
          selected={year}
          onPick={pick('liunian')}
          entries={calLiunian({ years }).map(({ year: value, text }) => ({
            value,
            text: `${value} ${text}`,
          }))}
        />
      )}
      {year !== null && (
        <Section
          title="流月"
          openedBy={year}
          selected={month}
          onPick={pick('liuyue')}
          entries={numbered(LIUYUE, months)}
        />
      )}
      {isSanhe && month !== null && (
        <Section
          title="流日"
          openedBy={month}
          selected={day}
          onPick={pick('liuri')}
          entries={numbered(LIURI, days)}
        />
      )}
      {isSanhe && day !== null && (
        <Section
          title="流时"
          openedBy={day}
          selected={hour}
          onPick={pick('liushi')}
          entries={numbered(LIUSHI, hours)}
        />
      )}
    </div>
  );
}

function DecadeText({ age, palace }: { age: string; palace: string }) {
  return (
    <>
      <b>{age}</b>
      <span>{palace}</span>
    </>
  );
}

interface Entry {
  value: number;
  text: ReactNode;
  /** The month has no such day, so the user can't choose it. */
  missing?: boolean;
}

const numbered = (names: readonly string[], ganZhi: string[]): Entry[] =>
  names.map((name, i) => ({
    value: i + 1,
    text: `${name} ${ganZhi[i]}`,
    missing: ganZhi[i] === NO_DAY,
  }));

interface SectionProps {
  title: string;
  note?: string;
  entries: Entry[];
  /** The choice in the section above, on which this section depends. */
  openedBy?: number;
  selected: number | null;
  onPick: (value: number) => void;
}

function Section({ title, note, entries, openedBy, selected, onPick }: SectionProps) {
  const section = useRef<HTMLElement>(null);
  // Scrolls the section into view when that choice opens it.
  useLayoutEffect(() => {
    if (openedBy !== undefined) section.current?.scrollIntoView({ block: 'nearest' });
  }, [openedBy]);
  return (
    <section className="timeline-section" ref={section}>
      <h3>
        {title}
        {note && <small>{note}</small>}
      </h3>
      <div className="timeline-grid">
        {entries.map(({ value, text, missing }) => (
          <button
            key={value}
            type="button"
            aria-pressed={value === selected}
            disabled={missing}
            onClick={() => onPick(value)}
          >
            {text}
          </button>
        ))}
      </div>
    </section>
  );
}
