import type { ReactNode } from 'react';

export interface ManagedEntry {
  id: number;
  name: string;
  /** Shown after the name. */
  badge?: ReactNode;
  /** The number of persons or cases in it. */
  count: string;
  countNote: string;
  renameNote: string;
  deleteNote: string;
  /** Cannot be deleted. The button stays active and tells the reason. */
  isKept?: boolean;
}

interface EntryLineProps {
  entry: ManagedEntry;
  isBusy: boolean;
  /** Absent at the end of the list. */
  onUp: (() => void) | undefined;
  onDown: (() => void) | undefined;
  onRename: () => void;
  onDelete: () => void;
}

/** A group or category in the manager's list. */
export function EntryLine({ entry, isBusy, onUp, onDown, onRename, onDelete }: EntryLineProps) {
  const { name, badge, count, countNote, renameNote, deleteNote, isKept } = entry;
  return (
    <>
      <span className="managed-name" title={name}>
        {name}
      </span>
      {badge}
      <span className="managed-count" title={countNote}>
        {count}
      </span>
      <button
        type="button"
        className="btn-icon"
        title="上移"
        aria-label={`上移：${name}`}
        disabled={isBusy || !onUp}
        onClick={onUp}
      >
        ↑
      </button>
      <button
        type="button"
        className="btn-icon"
        title="下移"
        aria-label={`下移：${name}`}
        disabled={isBusy || !onDown}
        onClick={onDown}
      >
        ↓
      </button>
      <button
        type="button"
        className="link"
        title={renameNote}
        disabled={isBusy}
        onClick={onRename}
      >
        改名
      </button>
      <button
        type="button"
        className="link link-danger"
        title={deleteNote}
        data-refused={isKept || undefined}
        disabled={isBusy}
        onClick={onDelete}
      >
        删除
      </button>
    </>
  );
}

interface NameEntryProps {
  label: string;
  text: string;
  isBusy: boolean;
  /** Escape only cancels renaming and leaves the dialog open. */
  keepsEscape: boolean;
  onChange: (text: string) => void;
  onOk: () => void;
  onCancel: () => void;
}

/** The field for a new name, shown instead of the line. */
export function NameEntry(props: NameEntryProps) {
  const { label, text, isBusy, keepsEscape, onChange, onOk, onCancel } = props;
  return (
    <>
      <input
        className="field"
        aria-label={label}
        maxLength={40}
        autoFocus
        onFocus={({ currentTarget }) => currentTarget.select()}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          const run = { Enter: onOk, Escape: keepsEscape ? onCancel : undefined }[event.key];
          if (!run || event.nativeEvent.isComposing) return;
          // Otherwise Escape could also close the dialog, and Enter could also answer a question
          // that follows.
          event.preventDefault();
          run();
        }}
      />
      <button type="button" className="link" disabled={isBusy} onClick={onOk}>
        确定
      </button>
      <button type="button" className="link" disabled={isBusy} onClick={onCancel}>
        取消
      </button>
    </>
  );
}
