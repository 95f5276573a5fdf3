/** The gap above a section after a jump to it. */
const ABOVE = 12;
/** A section counts as current from this distance below the top edge. */
const READ_WITHIN = 24;

const topOf = (element: Element, box: Element): number =>
  element.getBoundingClientRect().top - box.getBoundingClientRect().top + box.scrollTop;

export function scrollToSection(column: Element | null, id: string): void {
  const section = column?.querySelector(`[data-section="${id}"]`);
  if (column && section) column.scrollTop = topOf(section, column) - ABOVE;
}

/** The id of the section that is being read; undefined when there is none. */
export function sectionAtTop(column: Element | null): string | undefined {
  if (!column) return undefined;
  const sections = [...column.querySelectorAll<HTMLElement>('[data-section]')];
  const line = column.scrollTop + READ_WITHIN;
  const read = sections.findLast((section) => topOf(section, column) <= line) ?? sections[0];
  return read?.dataset['section'];
}
