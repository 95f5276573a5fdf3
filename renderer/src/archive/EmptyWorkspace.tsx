/*
 * Offers ways to a first chart and lists the saved persons below them. Persons and groups are
 * loaded together; the chosen group then narrows the persons, which become the items of the list.
 * A click on an item opens it directly, and the context menu opens the chooser, which has to be
 * rendered here to appear.
 */
import { errMsg, type PersonGroupRow, type PersonRow } from '@vondrel/bridge';
import { useMemo, useState } from 'react';
import { useApp } from '../app';
import { filterByGroup, groupChips, personArchiveItems } from './list/archiveItems';
import { EmptyArchiveList } from './list/EmptyArchiveList';
import { allPersons } from './longLists';
import { openTargetOf, useArchiveOpen } from './open/useArchiveOpen';
import { AddPanDialog } from './person/AddPanDialog';
import { ChartEntryDialogs } from './tools/ChartEntryDialogs';
import { ToolButton } from './tools/ToolButton';
import { Guide } from '../ui/Guide';
import { useLoaded } from '../ui/useLoaded';
import './EmptyWorkspace.css';

interface Saved {
  persons: readonly PersonRow[];
  groups: readonly PersonGroupRow[];
  error?: string;
}

/**
 * One constant for all renders, so the memos below keep their results while nothing is loaded.
 */
const NOTHING: Saved = { persons: [], groups: [] };

/** Shown on the chart page while no chart is open. */
export function EmptyWorkspace() {
  const shushu = useApp((app) => app.shushu);
  // Undefined until the first answer, which the list shows as loading. A failure is a value, too,
  // with `error` set.
  const saved = useLoaded(load, ['persons', 'groups']);
  const [groupId, setGroupId] = useState<number | null>(null);
  const [isAdding, setAdding] = useState(false);
  const { openDefault, openChooser, chooser } = useArchiveOpen({ forcedChoice: shushu });

  const { persons, groups, error } = saved ?? NOTHING;
  // Made from all persons, not from the filtered ones, so choosing a group doesn't change the
  // chips.
  const chips = useMemo(() => groupChips(groups, persons), [groups, persons]);
  const items = useMemo(
    () => personArchiveItems(filterByGroup(persons, groupId)),
    [persons, groupId],
  );
  return (
    <div className="workspace-empty">
      <Guide
        icon={<ChartIcon />}
        title="工作区暂无命盘"
        text="添加一张命盘开始排盘，或从左侧「最近打开」快速进入"
      >
        <button type="button" className="btn btn-primary" onClick={() => setAdding(true)}>
          ＋ 添加档案
        </button>
        {shushu === 'ziwei' && <ToolButton tool="fantui" />}
        {shushu === 'ziwei' && <ToolButton tool="zizhan" />}
        <ToolButton tool="ganzhiYear" />
      </Guide>
      <EmptyArchiveList
        title="已存命盘档案"
        items={items}
        loading={!saved}
        error={error}
        emptyHint={
          persons.length === 0
            ? '还没有命盘档案，点上面「＋ 添加档案」新建一个。'
            : '该分组下暂无命盘档案'
        }
        chips={chips.map((chip) => ({
          ...chip,
          active: chip.id === groupId,
          // Setting the id marks this chip as active and filters the items anew.
          onPick: () => setGroupId(chip.id),
        }))}
        onOpen={({ row }) => openDefault(openTargetOf(row))}
        onContextMenu={({ row }, at) => openChooser(at, openTargetOf(row))}
      />
      {chooser}
      <ChartEntryDialogs />
      {isAdding && <AddPanDialog defaultPanType={shushu} onClose={() => setAdding(false)} />}
    </div>
  );
}

/**
 * Doesn't reject: the error message takes the place of the rows, and the rest of the page stays
 * usable.
 */
async function load(): Promise<Saved> {
  try {
    // If one of the two reads fails, the result of the other is dropped as well, so persons never
    // appear without their groups.
    const [persons, groups] = await Promise.all([allPersons(), desk.db.listGroups()]);
    return { persons, groups };
  } catch (error) {
    return { ...NOTHING, error: `读取命盘档案失败：${errMsg(error)}` };
  }
}

/**
 * A square with twelve fields around an empty middle: the short lines at 24 stop at 15 and start
 * again at 33. It takes the colour of the text.
 */
function ChartIcon() {
  return (
    <svg viewBox="4 4 40 40" fill="none" stroke="currentColor" aria-hidden="true">
      <path
        strokeWidth="1.8"
        d="M6 6h36v36H6zM15 6v36M33 6v36M6 15h36M6 33h36M24 6v9M24 33v9M6 24h9M33 24h9"
      />
    </svg>
  );
}
