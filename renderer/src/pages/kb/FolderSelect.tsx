import type { KbEntryRow, KbFolderRow } from '@vondrel/bridge';
import { titleOf } from './kbRows';
import { useStoredRows } from './useStoredRows';

interface FolderSelectProps {
  row: KbEntryRow;
  folders: readonly KbFolderRow[];
  /** The folder that the entry is in. */
  folderId: number | null | undefined;
}

/** Shows the folder of an entry and moves it to another one. */
export function FolderSelect({ row, folders, folderId }: FolderSelectProps) {
  const { tried } = useStoredRows();
  if (folders.length === 0) return null;
  return (
    <select
      className="field kb-move"
      aria-label={`目录：${titleOf(row)}`}
      title="所在目录：选另一个目录，就移到那里"
      value={folderId ?? ''}
      onChange={({ target: { value } }) =>
        void tried('移动失败', () => desk.kb.moveToFolder(row.id, Number(value) || null))
      }
    >
      <option value="">未放入目录</option>
      {folders.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </select>
  );
}
