import type { PersonGroupRow } from '@vondrel/bridge';
import { useState } from 'react';
import { GROUP_UNGROUPED } from '../../archive/list/archiveItems';
import { GroupDialogs, type GroupTask } from './GroupDialogs';
import type { PersonEntry } from './personRows';
import '../../ui/chip.css';
import './GroupBar.css';

interface GroupBarProps {
  groups: readonly PersonGroupRow[];
  /** Of all groups. */
  entries: readonly PersonEntry[];
  active: number | null;
  onPick: (groupId: number | null) => void;
  onReorder: (groups: readonly PersonGroupRow[]) => void;
  /** After a group was made or renamed. */
  onSaved: () => void;
  onDelete: (group: PersonGroupRow) => void;
}

export function GroupBar(props: GroupBarProps) {
  const { groups, entries, active, onPick, onReorder, onSaved, onDelete } = props;
  const [task, setTask] = useState<GroupTask | null>(null);
  const [dragged, setDragged] = useState<PersonGroupRow | null>(null);
  const [target, setTarget] = useState<PersonGroupRow | null>(null);

  const counts = new Map<number | null, number>();
  for (const { groupId } of entries) counts.set(groupId, (counts.get(groupId) ?? 0) + 1);
  const countOf = (id: number | null) => counts.get(id) ?? 0;
  const ungrouped = countOf(null);
  const all = groups.reduce((sum, { id }) => sum + countOf(id), ungrouped);

  const drop = () => {
    if (dragged && target) {
      const others = groups.filter((group) => group !== dragged);
      onReorder(others.toSpliced(groups.indexOf(target), 0, dragged));
    }
    setDragged(null);
    setTarget(null);
  };
  const plain = (id: number | null, label: string, count: number) => (
    <button type="button" className="chip" aria-pressed={id === active} onClick={() => onPick(id)}>
      {label}
      <span className="chip-count">{count}</span>
    </button>
  );
  return (
    <div className="groups" role="group" aria-label="分组">
      {plain(null, '全部命盘', all)}
      {groups.map((group) => (
        <div
          key={group.id}
          className="group"
          draggable
          data-target={group === target || undefined}
          onDragStart={(event) => {
            event.dataTransfer.effectAllowed = 'move';
            setDragged(group);
          }}
          onDragOver={(event) => {
            if (!dragged) return;
            event.preventDefault();
            setTarget(group === dragged ? null : group);
          }}
          onDragLeave={({ currentTarget, relatedTarget }) => {
            if (!currentTarget.contains(relatedTarget as Node | null)) setTarget(null);
          }}
          onDrop={drop}
          onDragEnd={() => {
            setDragged(null);
            setTarget(null);
          }}
        >
          <button
            type="button"
            className="chip"
            title={group.groupName}
            aria-pressed={group.id === active}
            onClick={() => onPick(group.id)}
          >
            <span className="group-grip" title="拖动排序">
              ⠿
            </span>
            <span className="chip-name">{group.groupName}</span>
            <span className="chip-count">{countOf(group.id)}</span>
          </button>
          <span className="group-tools">
            <button
              type="button"
              title="修改分组名称"
              aria-label={`修改分组名称：${group.groupName}`}
              onClick={() => setTask({ kind: 'rename', group })}
            >
              ✎
            </button>
            <button
              type="button"
              title="删除分组"
              aria-label={`删除分组：${group.groupName}`}
              onClick={() => setTask({ kind: 'delete', group, count: countOf(group.id) })}
            >
              ×
            </button>
          </span>
        </div>
      ))}
      {ungrouped > 0 && plain(GROUP_UNGROUPED, '未分组', ungrouped)}
      <button type="button" className="chip group-new" onClick={() => setTask({ kind: 'new' })}>
        ＋ 新建分组
      </button>
      <span className="group-hint">
        <span>拖动分组可进行排序</span>
      </span>
      {task && (
        <GroupDialogs
          task={task}
          onSaved={onSaved}
          onDelete={onDelete}
          onClose={() => setTask(null)}
        />
      )}
    </div>
  );
}
