/*
 * Shows the collected entries in three columns: folders, the rows of the open folder, and the
 * chosen row with an editable remark. The caller owns the open folder, while the chosen row is
 * kept here by id. ChosenRow loads the full row for that id, and FavouriteDetail edits its remark
 * as a draft until it is saved. Each edit calls back up to redraw the list, whose badges show
 * unsaved drafts. Folders and rows both name the 'knowledge' subject when they load.
 */
import { type ReactNode, useState } from 'react';
import type { KbEntryBrief, KbEntryRow, KbFolderRow } from '@vondrel/bridge';
import { EmptyState, FailedState } from '../../ui/EmptyState';
import { TextArea } from '../../ui/TextArea';
import { useLoaded } from '../../ui/useLoaded';
import { useLoading } from '../../ui/useLoading';
import { ChosenRow } from './ChosenRow';
import { Column } from './Column';
import { Facts, partsOf, TextPart, UnsavedBadge } from './DetailParts';
import { EntryRows } from './EntryRows';
import { FolderColumn } from './FolderColumn';
import { FolderSelect } from './FolderSelect';
import { countText, sourceOf, titleOf } from './kbRows';
import { useRowTexts } from './rowDrafts';
import { useStoredRows } from './useStoredRows';

interface FavouritesTabProps {
  nameOfPack: (packId: string) => string;
  /** The open folder; undefined for all rows. */
  folderId: number | undefined;
  /**
   * Undefined asks for the rows of all folders.
   */
  onFolder: (folderId: number | undefined) => void;
  onBooks: () => void;
}

/**
 * Stands in both while the folders load and when reading them fails, so a failure leaves the rows
 * usable: the folder column shows just the entry for all rows, and FolderSelect hides itself.
 */
const NO_FOLDERS: readonly KbFolderRow[] = [];

/** Collected entries in their folders, each with a remark. */
export function FavouritesTab(props: FavouritesTabProps) {
  const { nameOfPack, folderId, onFolder, onBooks } = props;
  const folders =
    useLoaded<readonly KbFolderRow[]>(
      () => desk.kb.listFolders().catch(() => NO_FOLDERS),
      ['knowledge'],
    ) ?? NO_FOLDERS;
  // The id is kept and not the place, because a reload can move or remove rows; the place is
  // worked out again on each render.
  const [selectedId, setSelectedId] = useState('');
  // Drafts aren't state of this component, so a change in one doesn't render the list by itself.
  // Setting a new object does, since it never equals the last one, and the unsaved badges are then
  // worked out again.
  const [, redraw] = useState({});
  const {
    value: rows,
    error,
    reload,
  } = useLoading(() => desk.kb.listEntries({ folderId }), [folderId], {
    subjects: ['knowledge'],
    keepsOld: true,
  });
  // While the rows load, or when the chosen one is no longer among them, this is -1. Reading rows
  // at -1 gives undefined, so the detail column falls back to its hint.
  const selected = rows?.findIndex(({ id }) => id === selectedId) ?? -1;
  return (
    <>
      <FolderColumn
        folders={folders}
        active={folderId}
        count={rows?.length ?? 0}
        onPick={(id) => {
          // The selection is dropped along with the folder; otherwise a row that is also in the
          // newly opened list would stay selected. Both changes land in one render.
          onFolder(id);
          setSelectedId('');
        }}
      />
      <Column
        title={`收藏条目${countText(rows)}`}
        tools={
          <button type="button" className="link" onClick={onBooks}>
            ← 浏览书籍
          </button>
        }
      >
        {error && <FailedState text={`收藏读取失败：${error}`} onRetry={reload} />}
        {rows?.length === 0 && (
          <EmptyState text="还没有收藏">
            <p className="hint">官方词条点「收藏」即存入此处</p>
          </EmptyState>
        )}
        <EntryRows
          label="收藏条目"
          listKey={String(folderId)}
          rows={rows ?? []}
          rowOf={rowOf}
          selected={selected}
          onSelect={(place) => setSelectedId(rows?.[place]?.id ?? '')}
        />
      </Column>
      <ChosenRow id={rows?.[selected]?.id} title="收藏详情" hint="选择左侧收藏条目查看 / 记笔记">
        {(row) => (
          <FavouriteDetail
            key={row.id}
            row={row}
            source={sourceOf(row, nameOfPack)}
            folder={
              <FolderSelect
                row={row}
                folders={folders}
                folderId={rows?.find(({ id }) => id === row.id)?.folderId}
              />
            }
            onEdit={() => redraw({})}
          />
        )}
      </ChosenRow>
    </>
  );
}

/**
 * Tags are stored as one text and split at commas: "a,b,c,d,e" gives the note "a · b · c · d". The
 * badge is worked out when the row is drawn, which is why edits must redraw the list.
 */
const rowOf = (row: KbEntryBrief) => ({
  key: row.id,
  title: titleOf(row),
  badge: <UnsavedBadge row={row} />,
  note: partsOf(row.tags).slice(0, 4).join(' · '),
});

/**
 * The row is the fully loaded one, not the shortened one from the list.
 */
interface FavouriteDetailProps {
  row: KbEntryRow;
  source: string;
  /** The field with its folder. */
  folder: ReactNode;
  /** Called when the list beside it has to show the row as it is now. */
  onEdit: () => void;
}

/**
 * The parent keys this by row id, so choosing another row mounts a new instance and no local state
 * passes from one row to the next.
 */
function FavouriteDetail({ row, source, folder, onEdit }: FavouriteDetailProps) {
  const { save, remove } = useStoredRows();
  // The text area shows the note of the draft, and onEdit lets the list follow it. Typing changes
  // only the draft; the button below stores it.
  const [{ note }, change] = useRowTexts(row, onEdit);
  // Saving sends just the id and the note, so the other fields here are only for display.
  const { id, starNames, palaceNames, tags, body } = row;
  return (
    <Column
      title={titleOf(row)}
      tools={
        <div className="kb-tools">
          {folder}
          <button type="button" className="btn btn-danger" onClick={() => void remove(row)}>
            移出收藏
          </button>
        </div>
      }
    >
      <div className="kb-scroll">
        <div className="selectable">
          <Facts
            facts={{ 来自: source, 主星: starNames, 宫位: palaceNames }}
            tags={partsOf(tags)}
          />
          <TextPart title="内容" text={body} />
        </div>
        <section className="kb-text">
          <h3>
            我的笔记 <UnsavedBadge row={row} />
          </h3>
          <TextArea
            className="field"
            rows={6}
            aria-label="我的笔记"
            placeholder="记录研习心得（仅存本机个人库）"
            value={note}
            onChange={(event) => change({ note: event.target.value })}
          />
          <button
            type="button"
            className="btn btn-primary"
            onClick={() => void save({ id, note }, '笔记已保存')}
          >
            保存笔记
          </button>
        </section>
      </div>
    </Column>
  );
}
