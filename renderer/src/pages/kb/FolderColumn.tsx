/*
 * Shows the folders of favourites with a row for all of them on top, and lets the user add, rename
 * and delete folders. The open folder belongs to the parent and changes through onPick; only the
 * names being typed are kept here. Changes to stored folders go through tried, and its result
 * decides whether an input closes or the open folder is left. The list itself isn't edited here:
 * new, renamed and deleted folders show once the parent passes other folders.
 */
import type { KbFolderRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { CloseIcon, PencilIcon } from '../../ui/icons';
import { Column } from './Column';
import { NameRow } from './NameRow';
import { useStoredRows } from './useStoredRows';

interface FolderColumnProps {
  folders: readonly KbFolderRow[];
  /** The id of the chosen folder; undefined for all rows. */
  active: number | undefined;
  /** The number of rows in the list beside it. */
  count: number;
  /**
   * Undefined stands for all rows, both here and in active.
   */
  onPick: (folderId: number | undefined) => void;
}

/** The folders of favourites: the user can choose, add, rename and delete them. */
export function FolderColumn({ folders, active, count, onPick }: FolderColumnProps) {
  const { confirm } = useDialog();
  // The first argument is the text for a failure; the handlers below treat a truthy result as
  // success.
  const { tried } = useStoredRows();
  /** The name that is being typed for a new folder, and the one for an existing folder. */
  const [adding, setAdding] = useState<string>();
  // Holds the id with its own copy of the name, so typing doesn't touch the folder in the list.
  // There is one such value, so starting on a second folder drops the unsaved name of the first.
  const [renaming, setRenaming] = useState<{ id: number; name: string }>();

  // Undefined means that the input is closed, and an empty text that it is open. A name of only
  // spaces does nothing and leaves it open.
  async function handleAddFolder(): Promise<void> {
    const name = adding?.trim();
    // The input closes only after success, so a failed attempt keeps the typed name for another
    // try.
    if (name && (await tried('新建目录失败', () => desk.kb.addFolder(name)))) setAdding(undefined);
  }
  async function submitRename(): Promise<void> {
    const name = renaming?.name.trim();
    // A blank name is ignored, and the input stays open. The trimmed name is the one stored: " 甲 "
    // becomes "甲".
    if (!renaming || !name) return;
    // The row turns back into a button only after success, as when adding.
    if (await tried('重命名失败', () => desk.kb.renameFolder(renaming.id, name)))
      setRenaming(undefined);
  }
  async function handleDeleteFolder({ id, name }: KbFolderRow): Promise<void> {
    // Nothing has changed before this answer, so declining leaves all as it was.
    if (!(await confirm(`删除目录「${name}」？\n目录内条目不删除，只是移出该目录。`))) return;
    const isDone = await tried('删除目录失败', () => desk.kb.deleteFolder(id));
    // The open folder no longer exists, so the parent goes to all rows instead of asking for the
    // rows of a deleted id. Deleting another folder leaves the view alone.
    if (isDone && id === active) onPick(undefined);
  }

  return (
    <Column
      title="我的收藏"
      tools={
        <button
          type="button"
          className="link"
          aria-expanded={adding !== undefined}
          onClick={() => setAdding(adding === undefined ? '' : undefined)}
        >
          ＋目录
        </button>
      }
    >
      {adding !== undefined && (
        <NameRow
          name={adding}
          okLabel="建"
          onChange={setAdding}
          onOk={handleAddFolder}
          onCancel={() => setAdding(undefined)}
        />
      )}
      <ul className="kb-packs">
        <li>
          <button
            type="button"
            className="kb-folder"
            aria-current={active === undefined}
            onClick={() => onPick(undefined)}
          >
            <span>全部收藏</span>
            {active === undefined && count > 0 && <small className="badge">{count}</small>}
          </button>
        </li>
        {folders.map((folder) =>
          folder.id === renaming?.id ? (
            <li key={folder.id}>
              <NameRow
                name={renaming.name}
                okLabel="存"
                onChange={(name) => setRenaming({ ...renaming, name })}
                onOk={submitRename}
                onCancel={() => setRenaming(undefined)}
              />
            </li>
          ) : (
            <li key={folder.id} className="kb-folder-line">
              <button
                type="button"
                className="kb-folder"
                aria-current={folder.id === active}
                title={folder.name}
                onClick={() => onPick(folder.id)}
              >
                <span>{folder.name}</span>
              </button>
              <button
                type="button"
                className="btn-icon"
                title="重命名"
                aria-label={`重命名：${folder.name}`}
                onClick={() => setRenaming(folder)}
              >
                <PencilIcon />
              </button>
              <button
                type="button"
                className="btn-icon"
                title="删除"
                aria-label={`删除：${folder.name}`}
                onClick={() => void handleDeleteFolder(folder)}
              >
                <CloseIcon />
              </button>
            </li>
          ),
        )}
      </ul>
    </Column>
  );
}
