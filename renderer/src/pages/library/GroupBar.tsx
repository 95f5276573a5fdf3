/*
 * Draws the row of group chips with their person counts and opens the dialog that a chip's command
 * asks for. The counts are worked out from `entries` in each render, and the dialog gets the same
 * counting function, so chips and dialog agree. Picking, reordering and deleting go to the caller
 * through callbacks; only the open task is kept here.
 */
import type { PersonGroupRow } from '@vondrel/bridge';
import { useState } from 'react';
import { GROUP_UNGROUPED } from '../../archive/list/archiveItems';
import { ChipBar, type ChipEntry } from '../../ui/ChipBar';
import { GroupDialogs, type GroupTask } from './GroupDialogs';
import type { PersonEntry } from './personRows';

interface GroupBarProps {
  groups: readonly PersonGroupRow[];
  /** The persons of all groups. */
  entries: readonly PersonEntry[];
  active: number | null;
  onPick: (groupId: number | null) => void;
  onReorder: (groups: readonly PersonGroupRow[]) => void;
  onDelete: (group: PersonGroupRow) => void;
}

export function GroupBar(props: GroupBarProps) {
  const { groups, entries, active, onPick, onReorder, onDelete } = props;
  const [task, setTask] = useState<GroupTask | null>(null);

  const counts = new Map<number | null, number>();
  // Persons without a group are counted under the key null. With the group ids 1, 1, 2 and null
  // the map holds 2, 1 and 1, and the chip for all persons shows 4 if both groups are listed.
  for (const { groupId } of entries) counts.set(groupId, (counts.get(groupId) ?? 0) + 1);
  const countOf = (id: number | null) => counts.get(id) ?? 0;
  const ungrouped = countOf(null);
  const chips: ChipEntry<number | null>[] = [
    {
      id: null,
      label: '全部命盘',
      count: groups.reduce((sum, { id }) => sum + countOf(id), ungrouped),
    },
    ...groups.map(({ id, groupName }) => ({
      id,
      label: groupName,
      count: countOf(id),
      isOwn: true,
    })),
  ];
  // This chip goes away with its last person, and unlike the chips of groups it isn't marked
  // `isOwn`.
  if (ungrouped > 0) chips.push({ id: GROUP_UNGROUPED, label: '未分组', count: ungrouped });

  /** Makes a handler for chips, which pass an id, from one that takes a group. */
  const withGroup = (run: (group: PersonGroupRow) => void) => (wanted: number | null) => {
    // An id without a group in the list is ignored.
    const group = groups.find(({ id }) => id === wanted);
    if (group) run(group);
  };
  return (
    <>
      <ChipBar
        noun="分组"
        chips={chips}
        active={active}
        onPick={onPick}
        onNew={() => setTask({ kind: 'new' })}
        onRename={withGroup((group) => setTask({ kind: 'rename', group }))}
        onDelete={withGroup((group) => setTask({ kind: 'delete', group }))}
        onReorder={(ids) =>
          onReorder(ids.flatMap((wanted) => groups.filter(({ id }) => id === wanted)))
        }
      />
      {task && (
        <GroupDialogs {...{ task, groups, countOf, onDelete }} onClose={() => setTask(null)} />
      )}
    </>
  );
}
