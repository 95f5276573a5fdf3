import type { KbEntryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { headOf } from '../../lib/cutText';
import { firstClick } from '../../lib/firstClick';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { EmptyState } from '../../ui/EmptyState';
import { useLoaded } from '../../ui/useLoaded';
import { Column } from './Column';
import { partsOf } from './DetailParts';
import { EntryRows } from './EntryRows';
import { countText, isOwnNote, newNote, sourceOf, titleOf } from './kbRows';
import { NoteDetail } from './NoteDetail';
import { PinIcon } from './PinIcon';
import { useRowList } from './useRowList';
import { useStoredRows } from './useStoredRows';

interface NotesTabProps {
  nameOfPack: (packId: string) => string;
  onBooks: () => void;
}

const EXCERPT = 40;

/** Notes of the user's own, and entries with a remark. */
export function NotesTab({ nameOfPack, onBooks }: NotesTabProps) {
  const { tried } = useStoredRows();
  const { rows, reload } = useRowList(() => desk.kb.listNotes(), '');
  const [selectedId, setSelectedId] = useState('');
  // The chosen note if it still exists, else the first one.
  const chosen = rows?.findIndex(({ id }) => id === selectedId) ?? -1;
  const selected = chosen < 0 && rows && rows.length > 0 ? 0 : chosen;
  const row = rows?.[selected];
  const count = rows?.length ?? 0;
  const runOne = useOneAtATime();

  const add = () =>
    runOne(() => {
      const note = newNote();
      return tried('新建笔记失败', async () => {
        await desk.kb.saveEntry(note);
        await reload();
        setSelectedId(note.id);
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
                setSelectedId('');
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
        {rows?.length === 0 && (
          <EmptyState text="还没有笔记">
            <p className="hint">
              点「＋新建」写独立笔记；官方/书籍词条详情里的「我的笔记」字段也会汇总到这里
            </p>
          </EmptyState>
        )}
        <EntryRows
          label="笔记"
          rows={(rows ?? []).map(rowOf)}
          selected={selected}
          onSelect={(place) => setSelectedId(rows?.[place]?.id ?? '')}
        />
      </Column>
      {row ? (
        <NoteDetail
          key={row.id}
          row={row}
          source={sourceOf(row, nameOfPack)}
          // Keeps this note selected, even if another one becomes the first.
          onWrite={() => setSelectedId(row.id)}
        />
      ) : (
        <Column title="笔记详情">
          <EmptyState text="选择左侧笔记查看 / 编辑" />
        </Column>
      )}
    </>
  );
}

function rowOf(row: KbEntryRow) {
  const excerpt = (text: string | null) => headOf(text ?? '', EXCERPT);
  const common = { key: row.id, title: titleOf(row) };
  if (!isOwnNote(row)) {
    const badge = <small className="badge">词条备注</small>;
    return { ...common, sign: <PinIcon />, badge, note: excerpt(row.note) };
  }
  const tags = partsOf(row.tags).slice(0, 3).join(' · ');
  return {
    ...common,
    badge: row.fateUid && <PersonBadge uid={row.fateUid} />,
    note: [tags, excerpt(row.body)].filter(Boolean).join('　'),
  };
}

/**
 * The person whose chart the note is about. Notes on the same palace have the same title for all.
 */
function PersonBadge({ uid }: { uid: string }) {
  const person = useLoaded(() => desk.db.getPerson(uid).catch(() => undefined), ['persons']);
  return (
    person && (
      <small className="badge" translate="no">
        {person.name}
      </small>
    )
  );
}
