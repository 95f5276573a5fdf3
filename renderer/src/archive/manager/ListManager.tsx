import { type ReactNode, useState } from 'react';
import { Modal } from '../../ui/Modal';
import { EntryLine, type ManagedEntry, NameEntry } from './EntryLine';
import type { Change, Outcome } from './useChanges';
import './listManager.css';

/** Each function resolves to a message for the user. */
interface ListChanges {
  isBusy: boolean;
  add: (name: string) => Change;
  rename: (id: number, name: string) => Change;
  remove: (id: number) => Change;
  /** All entries in their new order. */
  order: (ids: readonly number[]) => Change;
}

interface ListManagerProps {
  title: string;
  /** The word for an entry: 分组 or 分类. */
  noun: string;
  /** Explains the effects of changes. */
  about: ReactNode;
  /** Placeholder of the field for a new name. */
  placeholder: string;
  /** Undefined until they are loaded. */
  entries: readonly ManagedEntry[] | undefined;
  /** Shown instead of an empty list. */
  none: string;
  /** The total number, and a tooltip that says what is not counted. */
  total: string;
  totalNote: string;
  error: string;
  changes: ListChanges;
  /** What Escape closes while a name is being changed. */
  escapeEnds: 'rename' | 'manager';
  onClose: () => void;
}

/** The dialog for editing the groups of persons or the categories of cases. */
export function ListManager(props: ListManagerProps) {
  const { title, noun, about, placeholder, none, total, totalNote, error } = props;
  const { entries = [], changes, escapeEnds, onClose } = props;
  const isRead = props.entries !== undefined;
  const isKnown = isRead && !error;
  const { isBusy } = changes;
  const [entry, setEntry] = useState('');
  const [edited, setEdited] = useState<{ id: number; text: string }>();
  const [message, setMessage] = useState<Outcome>();

  /** Shows the outcome. Resolves to true if the change succeeded. */
  const tell = async (change: Change) => {
    const outcome = await change;
    if (outcome) setMessage(outcome);
    return outcome?.kind === 'done';
  };
  const doAdd = async () => {
    // The user may have started to type the next name meanwhile.
    if (await tell(changes.add(entry))) setEntry((now) => (now === entry ? '' : now));
  };
  const commitRename = async (id: number, text: string) => {
    if (await tell(changes.rename(id, text))) setEdited(undefined);
  };
  const move = (from: number, to: number) => {
    const ids = entries.map(({ id }) => id);
    void tell(changes.order(ids.toSpliced(from, 1).toSpliced(to, 0, ids[from]!)));
  };

  const footer = (
    <>
      <span className="hint managed-total" title={totalNote}>
        {isKnown && total}
      </span>
      <button type="button" className="btn" disabled={isBusy} onClick={onClose}>
        关闭
      </button>
    </>
  );
  return (
    <Modal title={title} width={560} isBusy={isBusy} keepsEntries onClose={onClose} footer={footer}>
      <p className="hint">{about}</p>
      <form
        className="managed-new"
        onSubmit={(event) => {
          event.preventDefault();
          void doAdd();
        }}
      >
        <input
          className="field"
          aria-label={`新${noun}名`}
          placeholder={placeholder}
          maxLength={40}
          value={entry}
          onChange={(event) => setEntry(event.target.value)}
        />
        <button type="submit" className="btn btn-primary" disabled={isBusy || !isRead}>
          新建
        </button>
      </form>
      <p className="managed-message" role="status" data-kind={error ? 'refused' : message?.kind}>
        {error || message?.text}
      </p>
      {isKnown && entries.length === 0 && <p className="hint">{none}</p>}
      <ol className="managed-entries">
        {entries.map((row, index) => (
          <li key={row.id}>
            <span className="managed-place">{index + 1}</span>
            {edited?.id === row.id ? (
              <NameEntry
                label={`${noun}名`}
                text={edited.text}
                isBusy={isBusy}
                keepsEscape={escapeEnds === 'rename'}
                onChange={(text) => setEdited({ id: row.id, text })}
                onOk={() => void commitRename(row.id, edited.text)}
                onCancel={() => setEdited(undefined)}
              />
            ) : (
              <EntryLine
                entry={row}
                isBusy={isBusy}
                onUp={index > 0 ? () => move(index, index - 1) : undefined}
                onDown={index < entries.length - 1 ? () => move(index, index + 1) : undefined}
                onRename={() => {
                  setEdited({ id: row.id, text: row.name });
                  setMessage(undefined);
                }}
                onDelete={() => void tell(changes.remove(row.id))}
              />
            )}
          </li>
        ))}
      </ol>
    </Modal>
  );
}
