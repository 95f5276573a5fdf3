interface ArrowDefsProps {
  /** Prefix of the ids of the arrowheads; each drawing on the page needs its own. */
  prefix: string;
  colors: readonly string[];
}

/**
 * One open arrowhead per colour of the relation lines, because an SVG marker cannot take the colour
 * of its line.
 */
export function ArrowDefs({ prefix, colors }: ArrowDefsProps) {
  return (
    <defs>
      {colors.map((color, index) => (
        <marker
          key={color}
          id={`${prefix}${index}`}
          viewBox="0 0 10 10"
          refX="8.5"
          refY="5"
          markerWidth="5"
          markerHeight="5"
          orient="auto-start-reverse"
        >
          <path
            d="M1.6 1.6 8.4 5 1.6 8.4"
            fill="none"
            strokeWidth="1.5"
            strokeLinecap="round"
            strokeLinejoin="round"
            style={{ stroke: color }}
          />
        </marker>
      ))}
    </defs>
  );
}

/** For `markerStart` and `markerEnd` of a line in that colour. */
export const arrowOf = (prefix: string, colors: readonly string[], color: string): string =>
  `url(#${prefix}${colors.indexOf(color)})`;
