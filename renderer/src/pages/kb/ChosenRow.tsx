import type { KbEntryRow } from '@vondrel/bridge';
import type { ReactNode } from 'react';
import { EmptyState, FailedState, LoadingState } from '../../ui/EmptyState';
import { useLoading } from '../../ui/useLoading';
import { Column } from './Column';

interface ChosenRowProps {
  /** The id of the row that is chosen in the list beside it. */
  id: string | undefined;
  /** The heading while there is no row. */
  title: string;
  /** What to do while none is chosen; undefined while the list loads. */
  hint: string | undefined;
  children: (row: KbEntryRow) => ReactNode;
}

/** Loads the whole texts of one row, because lists have only their beginnings. */
export function ChosenRow({ id, title, hint, children }: ChosenRowProps) {
  const { value, error, reload } = useLoading(
    async () => (id === undefined ? undefined : desk.kb.getEntry(id)),
    [id],
    // The row shows its own title, and a blank column between two rows would flicker.
    { subjects: ['knowledge'], keepsOld: true },
  );
  if (id !== undefined && value && !error) return children(value);
  return (
    <Column title={title}>
      {error && <FailedState text={`读取失败：${error}`} onRetry={reload} />}
      {!error && (id === undefined && hint ? <EmptyState text={hint} /> : <LoadingState />)}
    </Column>
  );
}
