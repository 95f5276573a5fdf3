/*
 * Draws the cards of the relation chart. They share Node, which turns a centred Rect into a box
 * and, given onPick, makes it work as a button. Positions come from relationLayout, where the
 * arrows get theirs too, so a card moved only here would come away from its lines. Texts are
 * placed by fixed offsets from the centre or corner of the card, so a change of its size means
 * checking them.
 */
import { changShengOf, DIZHI_WUXING, type LiuYaoChart, type YaoRecord } from '@vondrel/liuyao';
import type { KeyboardEvent, ReactNode } from 'react';
import type { Rect } from '../../edgePoint';
import { CENTER, changedNodeOf, DAY, MONTH, nodeOf } from './relationLayout';
import { Text } from './Text';

const YAO_LABEL = ['初', '二', '三', '四', '五', '上'];
const NONE = '—';

interface NodeProps {
  rect: Rect;
  radius: number;
  className?: string;
  /**
   * Decides whether the card is a button; `label` is only used if it is.
   */
  onPick?: (() => void) | undefined;
  label?: string;
  children: ReactNode;
}

function Node({
  rect: { cx, cy, w, h },
  radius,
  className = '',
  onPick,
  label,
  children,
}: NodeProps) {
  // Spreading undefined adds no attributes, so a card without onPick stays a plain group.
  const button = onPick && {
    role: 'button',
    tabIndex: 0,
    'aria-label': label,
    onClick: onPick,
    // An SVG group has no keyboard activation of its own, so Enter and Space are handled here.
    // preventDefault keeps Space from scrolling the page; other keys pass through untouched.
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      onPick();
    },
  };
  return (
    <g className={`ly-rel-node ${className}`} {...button}>
      <rect x={cx - w / 2} y={cy - h / 2} width={w} height={h} rx={radius} />
      {children}
    </g>
  );
}

interface LineProps {
  chart: LiuYaoChart;
  yao: YaoRecord;
}

/** 月建 and 日辰, which act on the line and are never acted on. */
export function HeavenNodes({ chart, yao }: LineProps) {
  const { monthJian, dayChen } = chart.timeInfo;
  // A branch missing from the table leaves the brackets empty instead of showing "undefined".
  const withElement = (zhi: string) => `${zhi}（${DIZHI_WUXING[zhi] ?? ''}）`;
  return (
    <>
      <Node rect={MONTH} radius={11}>
        <Text x={MONTH.cx} y={MONTH.cy - 6} size={13.5}>{`月建 ${withElement(monthJian)}`}</Text>
        <Text x={MONTH.cx} y={MONTH.cy + 14} size={12} className="ly-dim">
          {`月令${yao.wangShuai || NONE}`}
        </Text>
      </Node>
      <Node rect={DAY} radius={11}>
        <Text x={DAY.cx} y={DAY.cy - 6} size={13.5}>{`日辰 ${withElement(dayChen)}`}</Text>
        <Text x={DAY.cx} y={DAY.cy + 14} size={12} className="ly-state">
          {`状态：${changShengOf(yao.wuxing, dayChen) || NONE}`}
        </Text>
      </Node>
    </>
  );
}

/** The chosen line. */
export function CenterNode({ chart, yao }: LineProps) {
  const { cx, cy, w } = CENTER;
  const { fuShen } = yao;
  // Flags that are not set give false and an unknown wangShuai may be empty; the filter below
  // drops both, so no stray separators appear. A 世 line at rest, without wangShuai or 旬空, reads "世
  // · 静".
  const marks = [
    yao.isShi ? '世' : yao.isYing && '应',
    yao.moving ? '动' : '静',
    yao.wangShuai,
    yao.kong && '旬空',
  ];
  return (
    <Node rect={CENTER} radius={14} className="ly-rel-center">
      <Text x={cx} y={cy - 42} size={12} className="ly-dim" spacing={3}>
        人 · 选中之爻
      </Text>
      <Text x={cx - w / 2 + 16} y={cy - 14} size={20} anchor="start">
        {`${yao.liuQin} `}
        <tspan fontSize={15} className="ly-dim">
          {yao.tiangan}
        </tspan>
        {yao.dizhi + yao.wuxing}
      </Text>
      <Text x={cx} y={cy + 10} size={12.5}>
        {marks.filter(Boolean).join(' · ')}
      </Text>
      <Text x={cx} y={cy + 32} size={12.5} className="ly-state">
        {`日辰状态：${changShengOf(yao.wuxing, chart.timeInfo.dayChen) || NONE}`}
      </Text>
      {fuShen && (
        <Text x={cx} y={cy + 52} size={12} className="ly-hidden">
          {`↑ 伏神：${fuShen.liuQin}${fuShen.ganZhi}${fuShen.wuxing}`}
        </Text>
      )}
    </Node>
  );
}

interface YaoNodeProps {
  yao: YaoRecord;
  onSelect: ((pos: number) => void) | undefined;
}

/** Another line of the hexagram; a click puts it in the middle. */
export function YaoNode({ yao, onSelect }: YaoNodeProps) {
  const { pos, fuShen, isShi, isYing, moving, yin } = yao;
  const rect = nodeOf(pos);
  const left = rect.cx - rect.w / 2;
  const top = rect.cy - rect.h / 2;
  const name = yao.liuQin + yao.ganZhi + yao.wuxing;
  const label = YAO_LABEL[pos - 1] ?? '';
  return (
    <Node
      rect={rect}
      radius={9}
      onPick={onSelect && (() => onSelect(pos))}
      label={`${label}爻 ${name}`}
    >
      <Text x={left + 12} y={top + 21} size={12.5} anchor="start" className="ly-dim">
        {label}
      </Text>
      <Text x={left + 32} y={top + 21} size={13} anchor="start">
        {name}
      </Text>
      <Text x={left + rect.w - 10} y={top + 21} size={12} anchor="end" className="ly-state">
        {(isShi ? '世' : isYing ? '应' : '') + (moving ? (yin ? ' ×动' : ' ○动') : '')}
      </Text>
      <Text x={left + 12} y={top + 39} size={12} anchor="start" className="ly-dim">
        {fuShen ? `伏神 ${fuShen.liuQin}${fuShen.ganZhi}` : yao.kong && '旬空'}
      </Text>
    </Node>
  );
}

/** 变爻, in the place of the line that moves. */
export function ChangedNode({ chart, yao: { pos, bianYao } }: LineProps) {
  // A moving line may come without its changed line, for which there is then no card.
  if (!bianYao) return null;
  // The same centre as the card of line `pos`, but 68 high instead of 50 to hold three texts. The
  // place is free, because the chart draws the selected line in the middle instead.
  const rect = changedNodeOf(pos);
  const { cx, cy } = rect;
  // Taken from the element of the changed line, not of the selected one, on the same day branch.
  const stage = changShengOf(bianYao.wuxing, chart.timeInfo.dayChen) || NONE;
  return (
    <Node rect={rect} radius={11}>
      <Text x={cx} y={cy - 16} size={12} className="ly-dim" spacing={2}>
        变 · 动而变之
      </Text>
      <Text x={cx} y={cy + 6} size={14}>
        {`变爻 ${bianYao.liuQin}${bianYao.ganZhi}${bianYao.wuxing}`}
      </Text>
      <Text x={cx} y={cy + 26} size={12} className="ly-state">
        {`状态：${stage} · ${bianYao.yin ? '阴' : '阳'}`}
      </Text>
    </Node>
  );
}
