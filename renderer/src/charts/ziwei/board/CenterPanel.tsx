/*
 * Draws the middle of the board: name and birth data, a button that hides them, optional buttons
 * that shift the birth, and a legend of colours. `CenterPanel` owns the hidden state and passes it
 * down; the birth itself belongs to the parent, which gets step requests through `steps` and sends
 * back a new `center`.
 */
import { memo, useState } from 'react';
import { wuxingColorOf, wuxingOf } from '../../wuxing';
import type { ChartCenterInfo, ChartPillar } from '../types';
import { HUA_COLOR, HUA_KEYS, HUA_TEXT, RED } from './hua';
import { sameProps } from './sameProps';
import './center.css';

/** Moves the birth by double hours or days, and back to where it was. */
export interface BirthSteps {
  /**
   * `delta` is signed; the buttons here send -1 for earlier and 1 for later.
   */
  adjustActiveHour: (delta: number) => void;
  adjustActiveDay: (delta: number) => void;
  resetActiveHour: () => void;
}

interface CenterPanelProps {
  center: ChartCenterInfo;
  /** Without them the birth cannot be changed, as on charts of other users. */
  steps?: BirthSteps;
  /**
   * Affects only the legend here: 'red' paints every entry red, otherwise each has the colour of
   * its transformation.
   */
  zihuaLineColor?: 'colorful' | 'red';
  /** Whether name and birth are hidden at first. */
  isHidden?: boolean;
  /** Called when the user hides or shows them. */
  onHide?: (isHidden: boolean) => void;
}

/** The person in the middle of the board. */
export const CenterPanel = memo(function CenterPanel({
  center,
  steps,
  zihuaLineColor = 'colorful',
  isHidden = false,
  onHide,
}: CenterPanelProps) {
  // The prop only seeds the state, so changing `isHidden` after mounting neither hides nor shows
  // anything.
  const [hidden, setHidden] = useState(isHidden);
  const handleHide = () => {
    setHidden(!hidden);
    // `hidden` still holds the value of this render, so its negation is the new state, the same
    // one that was just set.
    onHide?.(!hidden);
  };
  return (
    <div className="mp-center">
      <div className="mp-center-title">
        <i />
        <span>Vondrel</span>
        <i />
      </div>
      <div className="mp-center-data">
        <PersonRows center={center} hidden={hidden} />
        {!hidden && <MomentRows center={center} />}
      </div>
      <button
        type="button"
        className="mp-center-eye"
        title={hidden ? '显示中宫' : '隐藏中宫'}
        aria-label={hidden ? '显示中宫' : '隐藏中宫'}
        onClick={handleHide}
      >
        <EyeIcon crossed={hidden} />
      </button>
      {!hidden && steps && <StepButtons steps={steps} />}
      <div className="mp-center-legend hue-text">
        <span>自化图示：</span>
        {HUA_KEYS.map((hua) => (
          <span key={hua} style={{ color: zihuaLineColor === 'red' ? RED : HUA_COLOR[hua] }}>
            {HUA_TEXT[hua]}→
          </span>
        ))}
      </div>
    </div>
  );
}, sameProps);

/** The rows that stay visible while private data are hidden. */
function PersonRows({ center, hidden }: { center: ChartCenterInfo; hidden: boolean }) {
  // Counts code points, not UTF-16 units, so a rare character outside the basic plane gives one
  // star. An empty name still gives one. The tooltip is dropped too while hidden, as it would show
  // the name.
  const stars = '*'.repeat(Math.max(1, Array.from(center.name).length));
  return (
    <>
      <div className="mp-center-row">
        <span className="mp-center-label">姓名：</span>
        <span className="mp-center-name" title={hidden ? undefined : center.name} translate="no">
          {hidden ? stars : center.name}
        </span>
      </div>
      <div className="mp-center-row">
        <span>{center.typeDesc}</span>
        {!hidden && <span>{center.wuxingju}</span>}
        <Item label="七星定点:" text={center.sevenStarFixed} />
      </div>
    </>
  );
}

/**
 * Left out of the page altogether while hidden, rather than covered by styles. A dash stands in
 * for some empty values; the clock time and the lunar date have none and would show a bare label.
 * A reason of six or more characters may break after its third, while shorter ones get no break
 * point.
 */
function MomentRows({ center }: { center: ChartCenterInfo }) {
  return (
    <>
      <Item label="真太阳时:" text={center.localTimeDate || '—'} />
      <Item label="钟表时间:" text={center.clockTime} />
      <Item label="农历:" text={center.lunarDateCn} />
      <div className="mp-center-row">
        <Item label="命主:" text={center.mingzhu || '—'} />
        <Item label="身主:" text={center.shenzhu || '—'} />
        <Item label="子斗:" text={center.ziDou || '—'} />
      </div>
      <div className="mp-pillars hue-text">
        {center.bazi.map((pillar, i) => (
          <Pillar key={i} pillar={pillar} />
        ))}
        {center.reasons.length > 0 && (
          <small className="mp-center-reasons" title="这里的四柱或农历日期因此与档案和八字盘不同">
            {center.reasons.map((reason) => (
              <span key={reason}>
                {/* Only the long reason about 晚子时 may wrap. */}
                {reason.slice(0, 3)}
                {reason.length > 5 && <wbr />}
                {reason.slice(3)}
              </span>
            ))}
          </small>
        )}
      </div>
    </>
  );
}

function Item({ label, text }: { label: string; text: string }) {
  return (
    <span>
      <span className="mp-center-label">{label}</span>
      {text}
    </span>
  );
}

/**
 * Splits the pillar into characters and colours each by its own element: in 甲子, 甲 takes the colour
 * of wood and 子 that of water. A character that is neither stem nor branch gets no colour and
 * inherits one.
 */
function Pillar({ pillar }: { pillar: ChartPillar }) {
  return (
    <span className="mp-pillar">
      {Array.from(pillar.gz, (char, i) => (
        <span key={i} style={{ color: wuxingColorOf(wuxingOf(char)) }}>
          {char}
        </span>
      ))}
    </span>
  );
}

function StepButtons({ steps }: { steps: BirthSteps }) {
  // Up means earlier and down later. The arrow functions keep the click event from arriving as an
  // argument and call each step as a method of `steps`.
  const buttons: [text: string, step: () => void][] = [
    ['时↑', () => steps.adjustActiveHour(-1)],
    ['时↓', () => steps.adjustActiveHour(1)],
    ['日↑', () => steps.adjustActiveDay(-1)],
    ['日↓', () => steps.adjustActiveDay(1)],
    ['重置', () => steps.resetActiveHour()],
  ];
  return (
    <div className="mp-center-steps">
      {buttons.map(([text, step]) => (
        <button key={text} type="button" onClick={step}>
          {text}
        </button>
      ))}
    </div>
  );
}

/**
 * The slash shows the present state, hidden, whereas the button's label names what a click will
 * do. The drawing is kept from screen readers because that label already speaks for it.
 */
function EyeIcon({ crossed }: { crossed: boolean }) {
  return (
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d="M2.5 12C5 7.5 8.3 5.5 12 5.5s7 2 9.5 6.5c-2.5 4.5-5.8 6.5-9.5 6.5S5 16.5 2.5 12Z" />
      <circle cx="12" cy="12" r="3" />
      {crossed && <path d="M4.5 19.5 19.5 4.5" />}
    </svg>
  );
}
