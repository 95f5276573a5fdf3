/*
 * Turns a group task into a dialog: one form serves both creating and renaming, and a deletion is
 * confirmed with the number of charts that would go with the group. The form saves the name
 * itself, while the deletion is handed to the caller. Saving closes the form only on success;
 * otherwise it stays open with the typed text and a message.
 */
import { errMsg, type PersonGroupRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { NameModal } from '../../ui/NameModal';
import { DeleteModal } from './DeleteModal';

export type GroupTask = { kind: 'new' } | { kind: 'rename' | 'delete'; group: PersonGroupRow };

interface GroupDialogsProps {
  task: GroupTask;
  groups: readonly PersonGroupRow[];
  /** The present number of persons: a sync or another window may add some while the dialog is open. */
  countOf: (id: number) => number;
  onDelete: (group: PersonGroupRow) => void;
  onClose: () => void;
}

export function GroupDialogs({ task, groups, countOf, onDelete, onClose }: GroupDialogsProps) {
  if (task.kind !== 'delete') {
    const group = task.kind === 'rename' ? task.group : undefined;
    return <GroupName {...{ group, onClose }} />;
  }
  // Another window may rename it.
  const group = groups.find(({ id }) => id === task.group.id) ?? task.group;
  // Asked for in each render, so the warning changes if persons arrive or leave while the dialog
  // is open.
  const count = countOf(group.id);
  const name = <b>{group.groupName}</b>;
  return (
    <DeleteModal title="删除分组" onDelete={() => onDelete(group)} onClose={onClose}>
      {count > 0 ? (
        <>
          分组 {name} 内有 <b className="dialog-count">{count}</b>{' '}
          张命盘，删除分组后组内所有命盘数据都会被删除，且不可恢复。
        </>
      ) : (
        <>确定要删除分组 {name} 吗？</>
      )}
    </DeleteModal>
  );
}

interface GroupNameProps {
  /** The group to rename; without it a new one is made. */
  group: PersonGroupRow | undefined;
  onClose: () => void;
}

function GroupName({ group, onClose }: GroupNameProps) {
  // The stored name is only the starting value. A rename from elsewhere doesn't replace what the
  // user is typing.
  const [value, setValue] = useState(group?.groupName ?? '');
  const [error, setError] = useState('');
  const runOne = useOneAtATime();
  const name = value.trim();

  const handleSaveGroup = async () => {
    // A name of spaces alone is empty after trimming and isn't sent.
    if (!name) return;
    try {
      const answer = await (group ? desk.db.renameGroup(group.id, name) : desk.db.addGroup(name));
      // A refusal arrives as an answer, a failed call as an exception. Both keep the form open.
      if (!answer.ok) return setError(answer.error || (group ? '修改失败' : '创建失败'));
      onClose();
    } catch (failure) {
      setError(`保存失败：${errMsg(failure)}`);
    }
  };
  return (
    <NameModal
      title={group ? '修改分组' : '新建分组'}
      placeholder="分组名称"
      value={value}
      error={error}
      okDisabled={!name}
      onChange={(text) => {
        setValue(text);
        setError('');
      }}
      onOk={() => void runOne(handleSaveGroup)}
      onClose={onClose}
    />
  );
}
