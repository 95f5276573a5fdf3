/** Square drawings in a few flat colours; pages cut them round. */
const drawn = (ground: string, shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path fill="${ground}" d="M0 0h64v64H0z"/>${shapes}</svg>`;

/**
 * Strokes without filling: SVG would otherwise close each open path and paint it black. The width
 * is in units of the 64-unit square, not in pixels, and the round caps add half of it at both
 * ends. In `hillsInClouds`, `M8 41h16` with width 4 runs from x 8 to 24 but shows from 6 to 26.
 * One path may hold several separate strokes, each begun by its own `M`. Colour and path go into
 * the markup unescaped, so neither may contain a double quote.
 */
const line = (colour: string, width: number, path: string) =>
  `<path fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" d="${path}"/>`;

/**
 * Within a drawing the order of shapes matters, since SVG paints later ones over earlier ones and
 * `drawn` lays the ground first. In `bowlOfTea` the ellipse must follow the bowl: it spans x 12 to
 * 52 at y 30, just the bowl's upper edge, and so covers it as the surface of the tea. Keep what
 * matters within 32 units of the centre, as the corners are lost in a round cut. The sun of
 * `craneAndSun` reaches at most 3 + 18 = 21 units from it. The keys are used in `people.ts`, so
 * the compiler reports a renamed drawing there.
 */
export const AVATARS = {
  hillsInClouds: drawn(
    '#c9dbe4',
    `<circle cx="45" cy="18" r="6" fill="#fbf3e0"/>
     <path fill="#7f9fb0" d="M0 46 17 22l11 14 8-9 28 26v11H0z"/>
     <path fill="#4c6f80" d="M0 64V52l14-9 15 12 12-8 23 12v5z"/>
     ${line('#fff', 4, 'M8 41h16M30 47h20M14 52h9')}`,
  ),
  craneAndSun: drawn(
    '#f0e2cc',
    `<circle cx="32" cy="29" r="18" fill="#cf6a4c"/>
     <path fill="#fff" d="M17 41c5-9 15-13 26-10-2 8-9 14-18 14-4 0-7-1-8-4z"/>
     <path fill="#3c3a3a" d="M12 43c5-5 10-6 16-4-3 5-9 8-16 4z"/>
     ${line('#fff', 3, 'M41 33c5-5-2-10 1-15 1-2 3-2 4-1')}
     ${line('#3c3a3a', 1.5, 'm46 17 6 2M30 45l-1 13M34 44l2 14')}`,
  ),
  stoneBridge: drawn(
    '#cfdccb',
    `<path fill="#7d8c7c" d="M0 42c12 0 16-16 32-16s20 16 32 16v4H47a15 15 0 0 0-30 0H0z"/>
     <path fill="#a9c0bb" d="M0 46h64v18H0z"/>
     <path fill="#7d8c7c" opacity=".45" d="M17 46a15 12 0 0 0 30 0h5a20 16 0 0 1-40 0z"/>
     ${line('#eef4ea', 1.5, 'M6 54h12M40 57h16M24 61h9')}`,
  ),
  ginkgoLeaf: drawn(
    '#6f5a48',
    `<path fill="#e7b64a" d="M32 42C22 38 12 32 9 22c7-7 16-9 22-7l1 9 1-9c6-2 15 0 22 7-3 10-13 16-23 20z"/>
     ${line('#c8902e', 1.2, 'M32 41 17 22M32 41l-7-23M32 41l7-23M32 41l15-19')}
     ${line('#e7b64a', 2.5, 'M32 41c0 6-2 10-6 14')}`,
  ),
  umbrellaInRain: drawn(
    '#9db3c9',
    `${line('#dfe9f2', 1.6, 'M10 8 7 17M24 4l-3 8M52 8l-3 9M58 26l-3 9M8 32l-3 9M14 48l-3 8M54 47l-3 9')}
     <path fill="#35506e" d="M10 35a22 19 0 0 1 44 0c-4-3-8-3-11 0-4-3-7-3-11 0-4-3-7-3-11 0-3-3-7-3-11 0z"/>
     ${line('#f3e9d8', 2.4, 'M32 34v16c0 5 7 5 7 0M32 16v-3')}`,
  ),
  earOfWheat: drawn(
    '#dfe7c6',
    `${line('#8a9a4b', 2, 'M30 58c0-14 1-26 4-38')}
     <g fill="#d9a63c">
       <ellipse cx="36" cy="13" rx="3.6" ry="7" transform="rotate(12 36 13)"/>
       <ellipse cx="28" cy="22" rx="3.6" ry="7" transform="rotate(-28 28 22)"/>
       <ellipse cx="41" cy="24" rx="3.6" ry="7" transform="rotate(42 41 24)"/>
       <ellipse cx="26" cy="33" rx="3.6" ry="7" transform="rotate(-32 26 33)"/>
       <ellipse cx="39" cy="35" rx="3.6" ry="7" transform="rotate(40 39 35)"/>
     </g>
     ${line('#8a9a4b', 2, 'M30 52c-5-1-9-4-12-9M31 49c5-1 9-3 12-7')}`,
  ),
  boatUnderMoon: drawn(
    '#2f4358',
    `<path fill="#f4e6b8" d="M46 8a10 10 0 1 0 8 14 9 9 0 0 1-8-14z"/>
     <path fill="#486480" d="M0 44h64v20H0z"/>
     <path fill="#c99a66" d="M10 41h42c-3 6-8 9-14 9H24c-6 0-11-3-14-9z"/>
     <path fill="#8c623d" d="M21 41c0-10 18-10 18 0z"/>
     ${line('#8fa9c0', 1.5, 'M8 55h13M30 58h20')}`,
  ),
  bowlOfTea: drawn(
    '#e9d8c0',
    `${line('#fff', 2.5, 'M26 24c-4-5 4-7 0-13M37 24c-4-5 4-7 0-13')}
     <path fill="#5d7f73" d="M12 30h40c0 11-7 20-15 21v4H27v-4c-8-1-15-10-15-21z"/>
     <ellipse cx="32" cy="30" rx="20" ry="4.5" fill="#b9703a"/>
     ${line('#dce8df', 1.5, 'M20 41c3 4 8 6 13 6')}`,
  ),
  ginger: drawn(
    '#bfd3d6',
    `<path fill="#dd9350" d="M13 12l12 8c4-1 10-1 14 0l12-8c2 9 2 15 1 21 0 13-9 20-20 20s-20-7-20-20c-1-6-1-12 1-21z"/>
     <path fill="#fbeedd" d="M32 37c7 0 11 4 11 9-3 4-7 6-11 6s-8-2-11-6c0-5 4-9 11-9z"/>
     ${line('#b86c2d', 2.4, 'M32 21v6M26 22l1 4M38 22l-1 4')}
     ${line('#3d3431', 2.4, 'M20 34c2-3 5-3 7 0M37 34c2-3 5-3 7 0M29 45c1 2 3 2 3 0 0 2 2 2 3 0')}
     <path fill="#c9605a" d="M29.500 40h5L32 43z"/>`,
  ),
  sprout: drawn(
    '#f3e7d3',
    `<path fill="#8d6748" d="M0 47c16-5 48-5 64 0v17H0z"/>
     ${line('#6f9a4e', 3, 'M32 48c0-9-1-15 0-22')}
     <path fill="#8dbb62" d="M32 28C20 29 13 22 12 12c12 0 19 5 20 16z"/>
     <path fill="#6f9a4e" d="M32 31c1-10 8-15 20-15-1 10-8 16-20 15z"/>
     <ellipse cx="32" cy="50" rx="7" ry="4.500" fill="#e2c48d"/>`,
  ),
} as const;
