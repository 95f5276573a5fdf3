import { cloneElement, Fragment, isValidElement, type ReactNode } from 'react';
import { renderInline } from '../../ui/HelpBlocks';
import { keywordPattern } from '@vondrel/bridge/chinese';

/** Renders a text with its bold words, and marks every match of the query. */
export function highlight(text: string, query: string): ReactNode[] {
  const runs = renderInline(text);
  const wanted = query.trim();
  if (!wanted) return runs;

  const shown = runs.map(contentOf).join('');
  const hits = [...shown.matchAll(keywordPattern(wanted))];
  if (hits.length === 0) return runs;
  let end = 0;
  return runs.map((run, i) => {
    const start = end;
    end += contentOf(run).length;
    // A match can span several runs, so each run marks its own part.
    const pieces: ReactNode[] = [];
    let done = start;
    for (const { 0: hit, index } of hits) {
      const [from, to] = [Math.max(index, start), Math.min(index + hit.length, end)];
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
