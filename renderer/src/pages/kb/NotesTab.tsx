import type { KbEntryBrief } from '@vondrel/bridge';
import { useState } from 'react';
import { headOf } from '../../lib/cutText';
import { firstClick } from '../../lib/firstClick';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { EmptyState, FailedState } from '../../ui/EmptyState';
import { useLoading } from '../../ui/useLoading';
import { ChosenRow } from './ChosenRow';
import { Column } from './Column';
import { partsOf, UnsavedBadge } from './DetailParts';
import { EntryRows } from './EntryRows';
import { countText, isOwnNote, newNote, sourceOf, titleOf } from './kbRows';
import { NoteDetail } from './NoteDetail';
import { PinIcon } from './PinIcon';
import { beginDraft } from './rowDrafts';
import { useStoredRows } from './useStoredRows';

interface NotesTabProps {
  nameOfPack: (packId: string) => string;
  onBooks: () => void;
}

const EXCERPT = 40;

/** Notes of the user's own, and entries with a remark. */
export function NotesTab({ nameOfPack, onBooks }: NotesTabProps) {
  const { tried } = useStoredRows();
  const {
    value: rows,
    error,
    reload,
  } = useLoading(() => desk.kb.listNotes(), [], {
    subjects: ['knowledge'],
  });
  const [selectedId, setSelectedId] = useState('');
  const [turn, setTurn] = useState(0);
  const [, redraw] = useState({});
  // The chosen note if it still exists, else the first one.
  const chosen = rows?.findIndex(({ id }) => id === selectedId) ?? -1;
  const selected = chosen < 0 && rows && rows.length > 0 ? 0 : chosen;
  const count = rows?.length ?? 0;
  const runOne = useOneAtATime();

  /** Chooses a note that is the first one, and shows the list from its top. */
  const chooseFirst = (id: string) => {
    setSelectedId(id);
    setTurn((now) => now + 1);
  };

  const add = () =>
    runOne(() => {
      const note = newNote();
      return tried('新建笔记失败', async () => {
        await desk.kb.saveEntry(note);
        beginDraft(note.id);
        await reload();
        chooseFirst(note.id);
      });
    });

  return (
    <>
      <Column
        title="笔记"
        tools={
          <button
            type="button"
            className="link"
            title="新建独立笔记（可与 AI 讲解/研习联动）"
            onClick={(event) => firstClick(event, add)}
          >
            ＋新建
          </button>
        }
      >
        <ul className="kb-packs">
          <li>
            <button
              type="button"
              className="kb-folder"
              aria-current
              onClick={() => {
                chooseFirst('');
                void reload();
              }}
            >
              <span>全部笔记</span>
              {count > 0 && <small className="badge">{count}</small>}
            </button>
          </li>
        </ul>
      </Column>
      <Column
        title={`笔记${countText(rows)}`}
        tools={
          <button type="button" className="link" onClick={onBooks}>
            ← 浏览书籍
          </button>
        }
      >
        {error && <FailedState text={`笔记读取失败：${error}`} onRetry={reload} />}
        {rows?.length === 0 && (
          <EmptyState text="还没有笔记">
            <p className="hint">
              点「＋新建」写独立笔记；官方/书籍词条详情里的「我的笔记」字段也会汇总到这里
            </p>
          </EmptyState>
        )}
        <EntryRows
          label="笔记"
          listKey={String(turn)}
          rows={rows ?? []}
          rowOf={rowOf}
          selected={selected}
          onSelect={(place) => setSelectedId(rows?.[place]?.id ?? '')}
        />
      </Column>
      <ChosenRow
        id={rows?.[selected]?.id}
        title="笔记详情"
        hint={rows && '选择左侧笔记查看 / 编辑'}
      >
        {(row) => (
          <NoteDetail
            key={row.id}
            row={row}
            source={sourceOf(row, nameOfPack)}
            onEdit={() => {
              // Keeps this note selected, even if another one becomes the first.
              setSelectedId(row.id);
              redraw({});
            }}
          />
        )}
      </ChosenRow>
    </>
  );
}

function rowOf(row: KbEntryBrief) {
  const excerpt = headOf(row.excerpt, EXCERPT);
  const common = { key: row.id, title: titleOf(row) };
  if (!isOwnNote(row)) {
    const badge = (
      <>
        <small className="badge">词条备注</small>
        <UnsavedBadge row={row} />
      </>
    );
    return { ...common, sign: <PinIcon />, badge, note: excerpt };
  }
  const tags = partsOf(row.tags).slice(0, 3).join(' · ');
  return {
    ...common,
    badge: (
      <>
        {row.fateUid && <PersonBadge uid={row.fateUid} />}
        <UnsavedBadge row={row} />
      </>
    ),
    note: [tags, excerpt].filter(Boolean).join('　'),
  };
}

/**
 * The person whose chart the note is about. Notes on the same palace have the same title for all.
 */
function PersonBadge({ uid }: { uid: string }) {
  const { value: person } = useLoading(() => desk.db.getPerson(uid), [uid], {
    subjects: ['persons'],
  });
  return (
    person && (
      <small className="badge" translate="no">
        {person.name}
      </small>
    )
  );
}
