import { cloneElement, Fragment, isValidElement, type ReactNode } from 'react';
import { renderInline } from '../../ui/HelpBlocks';
import { needleOf } from './search';

/** Renders a text with its bold words, and marks every match of the query. */
export function highlight(text: string, query: string): ReactNode[] {
  const runs = renderInline(text);
  const needle = needleOf(query);
  if (!needle) return runs;

  const shown = runs.map(contentOf).join('');
  const hits = placesOf(needle, shown.toLowerCase());
  if (hits.length === 0) return runs;
  let end = 0;
  return runs.map((run, i) => {
    const start = end;
    end += contentOf(run).length;
    // A match can span several runs, so each run marks its own part.
    const pieces: ReactNode[] = [];
    let done = start;
    for (const hit of hits) {
      const [from, to] = [Math.max(hit, start), Math.min(hit + needle.length, end)];
      if (from >= to) continue;
      pieces.push(shown.slice(done, from), <mark key={from}>{shown.slice(from, to)}</mark>);
      done = to;
    }
    pieces.push(shown.slice(done, end));
    return isValidElement(run) ? (
      cloneElement(run, {}, ...pieces)
    ) : (
      <Fragment key={i}>{pieces}</Fragment>
    );
  });
}

function contentOf(run: ReactNode): string {
  if (isValidElement<{ children: string }>(run)) return run.props.children;
  return typeof run === 'string' ? run : '';
}

function placesOf(needle: string, text: string): number[] {
  const places = [];
  for (let at = text.indexOf(needle); at >= 0; at = text.indexOf(needle, at + needle.length))
    places.push(at);
  return places;
}
