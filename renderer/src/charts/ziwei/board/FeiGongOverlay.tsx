/*
 * Draws what overlayLayout computes as a sequence of SVG layers and keeps no state, so each render
 * lays out all shapes anew. The lines of main and flying share the first layer, whereas the labels
 * of flying come last in the markup, after the short marks of top. Shapes draws every layer, and
 * its `only` splits one shape between two of them.
 */
import { ArrowDefs } from './ArrowDefs';
import { ZIHUA_LINE_COLOR } from './hua';
import { type OverlayInput, overlayLayout, type OverlayShape } from './overlayLayout';
import './overlay.css';

/** The lines over the board: 飞宫, 三方四正 and 自化. */
export function FeiGongOverlay(props: OverlayInput) {
  const { main, flying, top } = overlayLayout(props);
  return (
    <>
      <svg className="fg-layer fg-main" aria-hidden="true">
        <ArrowDefs prefix="" />
        <ArrowDefs prefix="z-" colors={ZIHUA_LINE_COLOR} />
        <Shapes shapes={[...main, ...flying]} only="line" />
        <Shapes shapes={main} only="label" />
      </svg>
      {props.shortMode && (
        <svg className="fg-layer fg-top" aria-hidden="true">
          <ArrowDefs prefix="t-" colors={ZIHUA_LINE_COLOR} />
          <Shapes shapes={top} />
        </svg>
      )}
      {flying.length > 0 && (
        <svg className="fg-layer fg-top" aria-hidden="true">
          <Shapes shapes={flying} only="label" />
        </svg>
      )}
    </>
  );
}

function Shapes({ shapes, only }: { shapes: readonly OverlayShape[]; only?: 'line' | 'label' }) {
  // A missing dash or arrow leaves its attribute out. The arrow is a marker id, which is looked up
  // in the whole document, so ids must differ between the layers.
  return shapes.map(({ key, style, color, points, dash, arrow, label }) => (
    <g key={key} className={`fg-${style}`}>
      {only !== 'label' && (
        <polyline
          points={points.map(({ x, y }) => `${x},${y}`).join(' ')}
          style={{ stroke: color, strokeDasharray: dash?.join(' ') }}
          markerEnd={arrow && `url(#${arrow})`}
        />
      )}
      {only !== 'line' && label && (
        <text
          className="hue-text"
          x={label.at.x}
          y={label.at.y}
          textAnchor={label.anchor}
          style={{ fill: color }}
        >
          {label.text}
        </text>
      )}
    </g>
  ));
}
