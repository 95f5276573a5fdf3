/*
 * Defines the SVG markers that lines refer to by id, drawn as open chevrons in the colour of their
 * transformation.
 */
import type { Hua } from '../types';
import { HUA_COLOR, HUA_KEYS, RED } from './hua';

/** One arrowhead per transformation and a red one. Their ids begin with `prefix`. */
export function ArrowDefs({
  prefix,
  colors = HUA_COLOR,
}: {
  /**
   * Ids count for the whole page, so boards shown together need different prefixes.
   */
  prefix: string;
  colors?: Readonly<Record<Hua, string>>;
}) {
  return (
    <defs>
      {HUA_KEYS.map((hua) => (
        <Arrowhead key={hua} id={`${prefix}arrow-${hua}`} color={colors[hua]} />
      ))}
      <Arrowhead id={`${prefix}arrow-red`} color={RED} />
    </defs>
  );
}

function Arrowhead({ id, color }: { id: string; color: string }) {
  return (
    <marker
      id={id}
      viewBox="0 0 10 10"
      refX="8.5"
      refY="5"
      markerWidth="9"
      markerHeight="9"
      orient="auto-start-reverse"
    >
      <path
        d="M4 2.4 8.5 5 4 7.6"
        fill="none"
        strokeWidth="0.8"
        strokeLinecap="butt"
        style={{ stroke: color }}
      />
    </marker>
  );
}
