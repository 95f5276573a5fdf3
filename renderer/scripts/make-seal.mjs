// Draws the seal of the certificates:
//   node renderer/scripts/make-seal.mjs
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';

const target = fileURLToPath(
  new URL('../src/pages/certification/certificate/seal.png', import.meta.url),
);

/**
 * Spread into characters, so that each can be turned by itself.
 */
const AROUND = [...'研习者认证中心'];
const STEP = 30;

const characters = AROUND.map((character, i) => {
  // Centres the arc on the top: seven characters, 30 degrees apart, run from -90 through 0 to 90.
  // The viewBox has its origin in the middle, so each rotation carries its character from y -60
  // round the centre of the seal.
  const angle = (i - (AROUND.length - 1) / 2) * STEP;
  return `<text y="-60" transform="rotate(${angle})">${character}</text>`;
});
const seal = `
  <svg xmlns="http://www.w3.org/2000/svg" viewBox="-100 -100 200 200" width="396" height="396">
    <g fill="none" stroke="#b3261e">
      <circle r="96" stroke-width="5"/>
      <circle r="89.5" stroke-width="1.2"/>
    </g>
    <g fill="#b3261e" font-family="Noto Serif CJK SC" font-weight="700" text-anchor="middle">
      <g font-size="25">${characters.join('')}</g>
      <path transform="translate(0 2)"
        d="M0-30C2.9-11 11-2.9 30 0 11 2.9 2.9 11 0 30-2.9 11-11 2.9-30 0-11-2.9-2.9-11 0-30Z"/>
      <text y="60" font-size="20" letter-spacing="2">专用章</text>
    </g>
  </svg>`;
await sharp(Buffer.from(seal)).png({ palette: true }).toFile(target);
