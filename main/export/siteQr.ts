import { SHARE_WEBSITE_URL, escapeHtml } from '@vondrel/bridge';
import { encodeQR } from 'qr';

/** Readers need this much white around the code. */
const QUIET = 4;

/** The site's link as a QR code; each module is one unit wide. */
export function buildSiteQrSvg(): string {
  const rows = encodeQR(SHARE_WEBSITE_URL, 'raw', { border: QUIET });
  const size = rows.length;
  const path = rows.flatMap((row, y) =>
    darkRuns(row).map(([x, length]) => `M${x} ${y}h${length}v1h-${length}z`),
  );
  return (
    `<svg class="doc-qr" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" ` +
    `style="width:${size * 4}px;height:${size * 4}px" shape-rendering="crispEdges" ` +
    `role="img" aria-label="${escapeHtml(SHARE_WEBSITE_URL)}">` +
    `<path fill="#fff" d="M0 0h${size}v${size}H0z"/><path d="${path.join('')}"/></svg>`
  );
}

/** Start and length of each run of dark modules. */
function darkRuns(row: boolean[]): [start: number, length: number][] {
  const runs: [number, number][] = [];
  row.forEach((dark, x) => {
    const last = runs.at(-1);
    if (!dark) return;
    if (last && last[0] + last[1] === x) last[1]++;
    else runs.push([x, 1]);
  });
  return runs;
}
