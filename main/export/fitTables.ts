/** A smaller table would be hard to read. */
const LEAST_SCALE = 0.7;

/**
 * Runs in a document before it is printed or captured, because paper and pictures don't scroll.
 * Makes tables smaller that are wider than the text around them. Their first column has no more room
 * than its names need. A table that would be too small has narrow margins and columns, and its long
 * words are broken.
 */
export const FIT_TABLES = `for (const table of document.querySelectorAll('table')) {
  // The lines beside its columns don't become thinner.
  const lines = table.rows[0]?.cells.length + 1;
  const scaleToFit = () =>
    (table.parentElement.clientWidth - lines) / (table.offsetWidth - lines);
  let scale = scaleToFit();
  if (scale < 1) {
    table.style.setProperty('--span', 'normal');
    const names = document.createRange();
    const widths = Array.from(table.querySelectorAll(':is(th, td):first-child'), (cell) => {
      names.selectNodeContents(cell);
      return names.getBoundingClientRect().width;
    });
    table.style.setProperty('--first', 'clamp(2.9em, 0.1em + ' + Math.max(...widths) + 'px, 4.1em)');
    scale = scaleToFit();
  }
  if (scale < ${LEAST_SCALE}) {
    table.style.setProperty('--side', '3px');
    table.style.setProperty('--sentence', '2.9em');
    table.style.overflowWrap = 'anywhere';
    scale = Math.min(${LEAST_SCALE}, scaleToFit());
  }
  table.style.zoom = scale;
}`;
