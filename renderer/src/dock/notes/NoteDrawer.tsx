import { errMsg, type NoteRow } from '@vondrel/bridge';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createStore, type Store } from '../../app/store';
import { ExportMenu } from '../../export/ExportMenu';
import type { ExportContent } from '../../export/runExport';
import { quoted } from '../../lib/cutText';
import { localTime } from '../../lib/localTime';
import { useDialog } from '../../ui/DialogProvider';
import { FailedState } from '../../ui/EmptyState';
import { SidePanel } from '../../ui/SidePanel';
import { TextArea } from '../../ui/TextArea';
import { WithNames } from '../../ui/WithNames';
import { useLoading } from '../../ui/useLoading';
import { askReplace } from './askReplace';
import {
  editNote,
  keepNoteDraft,
  nextNote,
  type NoteDraft,
  notePanelKeyOf,
  onNoteTyped,
  readNoteDraft,
} from './noteDraft';
import './notes.css';

interface NoteDrawerProps extends Pick<
  ExportContent,
  'captureCharts' | 'plateHtml' | 'heading' | 'boardCaption'
> {
  /** The uid of the person or case; undefined while it is not saved. */
  uid: string | undefined;
  name: string;
  /** The name is hidden on the board, so documents don't have it either. */
  isHidden?: boolean;
  /** Identifies the board on screen. Stays the same when the board is saved. */
  scopeKey: string;
  /** Tells the user how to save the board first. */
  unsavedHint?: string;
  /** The title of the same hint when the user tries to save a note. */
  unsavedTitle?: string;
  closeLabel?: string;
  onClose: () => void;
  /** Shown below the notes. */
  extra?: ReactNode;
}

/** The draft in the panel and the board that it belongs to. */
interface Shown {
  scopeKey?: string;
  draft?: NoteDraft;
}

/** 批注: the notes of a person or a saved case. */
export function NoteDrawer(props: NoteDrawerProps) {
  const [shown] = useState(() => createStore<Shown>({}, (next) => next));
  return <Notes key={notePanelKeyOf(props.uid, props.scopeKey)} shown={shown} {...props} />;
}

const NO_NOTES: readonly NoteRow[] = [];

function Notes(props: NoteDrawerProps & { shown: Store<Shown> }) {
  const { uid, name, scopeKey, unsavedHint = '', onClose, extra, shown } = props;
  const { unsavedTitle = '请先保存案例' } = props;
  const { closeLabel = '收起批注面板（回右侧图标条）' } = props;
  const { captureCharts, plateHtml, heading, boardCaption } = props;
  const { alert, ask, confirm } = useDialog();
  const { value, error, reload } = useLoading(
    async () => (uid ? desk.db.listNotes(uid) : NO_NOTES),
    [uid],
    {
      subjects: ['notes'],
    },
  );
  const notes = value ?? NO_NOTES;
  const [draft, setDraft] = useState(() => {
    const last = shown.get();
    return readNoteDraft(uid, scopeKey, last.scopeKey === scopeKey ? last.draft : undefined);
  });
  useEffect(() => shown.set({ scopeKey, draft }), [shown, scopeKey, draft]);
  const [isSaving, setSaving] = useState(false);
  const edited = notes.find(
    ({ id, noteUid }) => id === draft.noteId && (!draft.noteUid || noteUid === draft.noteUid),
  );
  /** The changed note may have been deleted. Its text is then added as a new note. */
  const isUnread = draft.noteId !== undefined && value === undefined;
  const isChange = edited !== undefined || isUnread;
  const input = useRef<HTMLTextAreaElement>(null);
  const latest = useRef<HTMLElement>(null);
  const isStored = useRef(false);

  // Scrolls to the note that was just saved, at the end of the list.
  useEffect(() => {
    if (isStored.current) latest.current?.scrollIntoView({ block: 'nearest' });
    isStored.current = false;
  }, [notes]);

  const panelKey = notePanelKeyOf(uid, scopeKey);
  const change = (next: NoteDraft) => {
    const typed = { ...next, scopeKey };
    keepNoteDraft(panelKey, typed);
    setDraft(typed);
  };
  useEffect(() => onNoteTyped(panelKey, setDraft), [panelKey]);
  const ended: NoteDraft = { ...nextNote(draft), scopeKey };
  const endDraft = () => change(ended);

  const save = async () => {
    if (!uid) return alert(unsavedHint, unsavedTitle);
    const text = draft.text.trim();
    if (!text) return;
    const isOutdated = edited && edited.note !== draft.from && edited.note !== text;
    const answer = isOutdated ? await askReplace(ask, edited.note ?? '') : 'replace';
    if (!answer) return;
    setSaving(true);
    // The save button is disabled while saving and would lose the focus.
    input.current?.focus();
    isStored.current = true;
    // Removes the draft before the note is stored. Otherwise a user who leaves and returns
    // meanwhile would find the text again and could add it twice.
    keepNoteDraft(panelKey, ended);
    try {
      await desk.db.saveNote(uid, text, answer === 'replace' ? edited?.id : undefined);
      setDraft(ended);
    } catch (error) {
      isStored.current = false;
      keepNoteDraft(panelKey, draft);
      await alert(`批注保存失败：${errMsg(error)}\u3000（本次未写入数据库，可修正后重试）`);
    } finally {
      setSaving(false);
    }
  };

  const edit = (note: NoteRow) => {
    change(editNote(draft, note, edited !== undefined));
    input.current?.focus();
  };

  const remove = async (note: NoteRow) => {
    if (!(await confirm(`确定删除这条批注？\n\n${quoted(note.note ?? '')}`))) return;
    try {
      await desk.db.deleteNote(note.id);
      if (note.id === draft.noteId) endDraft();
      else if (draft.changes) {
        change({ ...draft, changes: draft.changes.filter(({ noteId }) => noteId !== note.id) });
      }
    } catch (error) {
      await alert(`批注删除失败：${errMsg(error)}\u3000（该批注仍保留，可重试）`);
    }
  };

  // Only cases pass `plateHtml`. They have titles, not names.
  const isPerson = !plateHtml;
  const title = props.isHidden ? '批注' : `${name} · 批注`;
  const tools = (
    <ExportMenu
      title={title}
      names={isPerson ? [name] : []}
      defaultName={title}
      scene="note"
      notes={notes}
      {...{ captureCharts, plateHtml, heading, boardCaption }}
    />
  );
  const footer = (
    <>
      <TextArea
        ref={input}
        className="field note-field"
        aria-label="批注"
        rows={6}
        placeholder={placeholderOf(uid, isChange)}
        readOnly={isSaving}
        value={draft.text}
        onChange={({ target }) => change({ ...draft, text: target.value })}
      />
      <div className="note-buttons">
        {isChange && (
          <button type="button" className="btn" onClick={endDraft}>
            取消
          </button>
        )}
        <button
          type="button"
          className="btn btn-primary"
          title={saveTitleOf(uid, isChange)}
          disabled={isSaving || isUnread}
          onClick={() => void save()}
        >
          {isChange ? '保存修改' : '添加批注'}
        </button>
      </div>
      {extra && <div className="note-extra">{extra}</div>}
    </>
  );
  return (
    <SidePanel
      title={`批注 · ${name}`}
      heading={
        <h2 title={`批注 · ${name}`}>
          <WithNames text={`批注 · ${name}`} names={[isPerson ? name : undefined]} />
        </h2>
      }
      tools={tools}
      closeLabel={closeLabel}
      onClose={onClose}
      footer={footer}
    >
      {!uid && <p className="hint note-unsaved">{unsavedHint}</p>}
      {error && <FailedState text={`批注读取失败：${error}`} onRetry={reload} />}
      {notes.map((note) => (
        <article key={note.id} className="note-card" ref={note === notes.at(-1) ? latest : null}>
          <p className="selectable">{note.note}</p>
          <footer>
            <time>{localTime(note.updateTime)}</time>
            <button type="button" className="link" disabled={isSaving} onClick={() => edit(note)}>
              编辑
            </button>
            <button type="button" className="link link-danger" onClick={() => void remove(note)}>
              删除
            </button>
          </footer>
        </article>
      ))}
    </SidePanel>
  );
}

function placeholderOf(uid: string | undefined, isChange: boolean): string {
  if (isChange) return '编辑批注…';
  return uid ? '添加批注…' : '先保存案例，保存后即可添加批注…';
}

function saveTitleOf(uid: string | undefined, isChange: boolean): string {
  if (isChange) return '保存这条批注的修改';
  return uid ? '添加批注' : '案例尚未保存：点击查看需要先做什么';
}
