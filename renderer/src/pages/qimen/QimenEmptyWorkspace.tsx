/*
 * Fills the qimen page while it has no board. The button hands over to `onAdd`, and the list below
 * offers saved cases, each of which opens through `useOpenQimenCase`. A failed read doesn't
 * reject: it becomes an empty list with an error text, so the loading state ends and the list can
 * show the message.
 */
import { errMsg, type QimenCaseBrief } from '@vondrel/bridge';
import { useMemo } from 'react';
import { useOpenQimenCase } from '../../archive/cases/useOpenQimenCase';
import { qimenArchiveItems } from '../../archive/list/archiveItems';
import { EmptyArchiveList } from '../../archive/list/EmptyArchiveList';
import { Guide } from '../../ui/Guide';
import { useLoaded } from '../../ui/useLoaded';
import '../../archive/EmptyWorkspace.css';

/** The number of saved cases that the page offers. */
const MAX_ITEMS = 50;

const load = (): Promise<{ cases: readonly QimenCaseBrief[]; error?: string }> =>
  // One more than the page shows, to know whether there are others.
  desk.qimen.listCases(null, null, MAX_ITEMS + 1).then(
    (cases) => ({ cases }),
    (error: unknown) => ({ cases: [], error: `读取已存奇门案例失败：${errMsg(error)}` }),
  );

/** The qimen page without a board. */
export function QimenEmptyWorkspace({ onAdd }: { onAdd: () => void }) {
  const saved = useLoaded(load, ['cases']);
  // Stays uncut here, since the render compares its length with the limit: 51 items give 50
  // entries and the note about older ones, exactly 50 give no note.
  const items = useMemo(() => qimenArchiveItems(saved?.cases ?? []), [saved]);
  const open = useOpenQimenCase();
  return (
    <div className="workspace-empty">
      <Guide
        icon={<PalacesIcon />}
        title="奇门工作区暂无奇门盘"
        text="奇门盘不占用命盘档案（不需要出生信息）；可同时开多个奇门盘页签对照着看，互不影响"
      >
        <button type="button" className="btn btn-primary" onClick={onAdd}>
          ＋ 添加一个奇门盘
        </button>
      </Guide>
      <EmptyArchiveList
        title="已存奇门案例"
        items={items.slice(0, MAX_ITEMS)}
        note={
          items.length > MAX_ITEMS && `只列最近 ${MAX_ITEMS} 条，更早的请到档案库的「测卦」里找`
        }
        loading={!saved}
        error={saved?.error}
        emptyHint="还没有已存的奇门案例，点上面「＋ 添加一个奇门盘」新建一个。"
        onOpen={({ row }) => void open(row)}
      />
    </div>
  );
}

function PalacesIcon() {
  // The square runs from 6 to 42 and is cut at 18 and 30, which gives nine fields of 12 by 12.
  return (
    <svg viewBox="4 4 40 40" fill="none" stroke="currentColor" aria-hidden="true">
      <path strokeWidth="1.8" d="M6 6h36v36H6zM18 6v36M30 6v36M6 18h36M6 30h36" />
    </svg>
  );
}
