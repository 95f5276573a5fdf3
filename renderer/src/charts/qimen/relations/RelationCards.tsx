/*
 * Paints the cards of a finished layout in separate layers, so that the caller can put the
 * relation lines between the shapes and the texts. Positions come from the layout's rectangles,
 * which are given by their centres; the code here adds only offsets, radii and the room each text
 * may fill. The shapes carry the hover titles, and the texts choose between a month, a palace and
 * an ordinary slot by the node's key.
 */
import type { QimenPalace } from '@vondrel/qimen';
import type { Rect } from '../../edgePoint';
import type { ChartMonth, LayoutNode, PalaceLayout } from './layout';
import { RelationText } from './RelationText';
import {
  dutyOf,
  monthSubOf,
  monthTitleOf,
  monthWangShuaiText,
  nodeTitleOf,
  palaceChipsOf,
  palaceSubOf,
  palaceTitleOf,
  stageOf,
  subOf,
} from './relationTexts';
import { emsOf, MOST_GROWTH, textSizeOf } from './textSize';

interface BoxProps {
  rect: Rect;
  radius: number;
  className?: string;
  title?: string;
}

/**
 * SVG places a rect by its top left corner, so half the size is taken off the centre: cx 300 with
 * w 190 starts at x 205. An empty title adds no title element.
 */
function Box({ rect: { cx, cy, w, h }, radius, className, title }: BoxProps) {
  return (
    <rect x={cx - w / 2} y={cy - h / 2} width={w} height={h} rx={radius} className={className}>
      {title && <title>{title}</title>}
    </rect>
  );
}

interface CardsProps {
  layout: PalaceLayout;
  palace: QimenPalace;
  /**
   * The layout's scale. Rectangles arrive already scaled, so k is for the radii and line offsets
   * that are added here.
   */
  k: number;
}

/** 天 人 地 神, behind everything. */
export function Bands({ layout, k }: Pick<CardsProps, 'layout' | 'k'>) {
  return layout.bands.map(({ key, label, orient, rect }) => {
    const { cx, cy, w, h } = rect;
    // Measured from the band's full width, while its box is 12 narrower. At k 1 the band from 6 to
    // 600 has a box from 12 to 594, and its label is at 20, 8 inside the box.
    const left = cx - w / 2 + 14 * k;
    return (
      <g key={key} className={`qm-band qm-band-${orient}`}>
        <Box rect={{ ...rect, w: Math.max(0, w - 12 * k) }} radius={10 * k} />
        <RelationText x={orient === 'v' ? cx : left} y={cy - h / 2 + 20 * k} size={12.5} k={k}>
          {label}
        </RelationText>
      </g>
    );
  });
}

/** Below the lines. */
export function CardShapes({ layout, palace, k }: CardsProps) {
  // The nodes are painted from last to first, so the palace, which leads the list, lies on top
  // where cards overlap. The order is reversed on a copy, because the same layout is read again
  // for the texts.
  const { nodes, godChip } = layout;
  return (
    <>
      {nodes.toReversed().map((node) => {
        const { key, label, rect } = node;
        if (key === 'month') {
          const title = monthTitleOf(label, monthWangShuaiText(layout));
          return (
            <Box key={key} rect={rect} radius={12 * k} className="qm-card qm-month" title={title} />
          );
        }
        if (key === 'palace') {
          const title = palaceTitleOf(label, palace);
          return (
            <Box key={key} rect={rect} radius={14 * k} className="qm-card qm-own" title={title} />
          );
        }
        return (
          <Box
            key={key}
            rect={rect}
            radius={10 * k}
            className="qm-card"
            title={nodeTitleOf(node, palace)}
          />
        );
      })}
      {godChip && (
        <Box
          rect={godChip}
          radius={10 * k}
          className="qm-card"
          title={`八神 ${godChip.label}：不论五行、不连线，只作吉凶/性情标签`}
        />
      )}
    </>
  );
}

interface CardTextsProps extends CardsProps {
  month: ChartMonth | undefined;
  showChangSheng: boolean;
}

/** Above the lines, which may pass behind a card. */
export function CardTexts({ layout, palace, k, month, showChangSheng }: CardTextsProps) {
  const { nodes, godChip } = layout;
  return (
    <g className="qm-card-texts">
      {nodes.map((node) => {
        if (node.key === 'palace')
          return <OwnTexts key="palace" node={node} palace={palace} k={k} />;
        if (node.key === 'month') {
          const sub = monthSubOf(month, monthWangShuaiText(layout));
          return <MonthTexts key="month" node={node} sub={sub} k={k} />;
        }
        // The duty text wins over the stage, and the stage needs its switch. If neither gives a
        // text, the card falls back to two lines.
        const third = dutyOf(node, palace) || (showChangSheng && stageOf(node, palace));
        return <SlotTexts key={node.key} node={node} sub={subOf(node)} third={third} k={k} />;
      })}
      {godChip && (
        <RelationText x={godChip.cx} y={godChip.cy} size={14} k={k} room={[godChip.w - MARGINS]}>
          {godChip.label}
        </RelationText>
      )}
    </g>
  );
}

/** The left and right margins of the texts on a card, added up. */
const MARGINS = 8;

interface NodeTextsProps {
  node: LayoutNode;
  sub: string;
  k: number;
}

function MonthTexts({ node, sub, k }: NodeTextsProps) {
  const { cx, cy, w } = node.rect;
  // The label's width at its greatest growth, because the caption shares its line and must not run
  // into it later. The caption gets the space left of the label less 14: a card 400 wide with a
  // label of 200 leaves it 86.
  const label = emsOf(node.label) * textSizeOf(15, k) * MOST_GROWTH;
  return (
    <>
      <RelationText
        x={cx - w / 2 + 10}
        y={cy - 12 * k}
        size={9.5}
        k={k}
        className="qm-caption"
        room={[(w - label) / 2 - 14]}
      >
        天环 · 只给状态
      </RelationText>
      <RelationText x={cx} y={cy - 12 * k} size={15} k={k}>
        {node.label}
      </RelationText>
      <RelationText
        x={cx}
        y={cy + 12 * k}
        size={11}
        k={k}
        className="qm-strong"
        room={[w - MARGINS]}
      >
        {sub}
      </RelationText>
    </>
  );
}

/**
 * Draws two lines of text, or three if there is a third, within a card of the same height.
 */
function SlotTexts({ node, sub, third, k }: NodeTextsProps & { third: string | false }) {
  const { cx, cy, w } = node.rect;
  // Three lines are closer together and may grow less.
  const [label, second] = third ? [-16.5 * k, k] : [-11 * k, 13 * k];
  // Three lines stand 17.5 and 15 apart at k 1, so heights of 19, 14.5 and 14.5 just keep them
  // from touching: 9.5 + 7.25 is 16.75. Two lines are 24 apart and are limited in width alone.
  const room = (height: number) => [w - MARGINS, third ? height * k : Infinity] as const;
  // Shared by the second and third lines, which differ just in height and text.
  const below = { x: cx, size: 11, k, className: 'qm-sub', room: room(14.5) };
  return (
    <>
      <RelationText x={cx} y={cy + label} size={15} k={k} room={room(19)}>
        {node.label}
      </RelationText>
      <RelationText {...below} y={cy + second}>
        {sub}
      </RelationText>
      {third && (
        <RelationText {...below} y={cy + 16 * k}>
          {third}
        </RelationText>
      )}
    </>
  );
}

/**
 * Spreads four lines over the taller palace card. At k 1 they lie between 39 above and 34 below
 * its centre, inside the 52 on either side.
 */
function OwnTexts({ node, palace, k }: { node: LayoutNode; palace: QimenPalace; k: number }) {
  const { cx, cy, w } = node.rect;
  const common = { x: cx, k, room: [w - MARGINS] as const };
  return (
    <>
      <RelationText x={cx} y={cy - 39 * k} size={10} k={k} className="qm-own-caption">
        宫位本体
      </RelationText>
      <RelationText {...common} y={cy - 14 * k} size={19}>
        {node.label}
      </RelationText>
      <RelationText {...common} y={cy + 13 * k} size={11.5} className="qm-sub">
        {palaceSubOf(palace)}
      </RelationText>
      <RelationText {...common} y={cy + 34 * k} size={10.5} className="qm-strong">
        {palaceChipsOf(palace)}
      </RelationText>
    </>
  );
}
