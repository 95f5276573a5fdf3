import { type ReactNode, useState } from 'react';
import { Chip } from './Chip';
import { CloseIcon, PencilIcon } from './icons';
import './ChipBar.css';

type ChipId = string | number | null;

export interface ChipEntry<Id extends ChipId> {
  id: Id;
  label: string;
  count?: number;
  /** The default is the label. */
  title?: string;
  /** Made by the user, so it can be renamed, moved and deleted. */
  isOwn?: boolean;
}

interface ChipBarProps<Id extends ChipId> {
  /** The word for one entry, such as 分组. */
  noun: string;
  chips: readonly ChipEntry<Id>[];
  active: Id;
  onPick: (id: Id) => void;
  onNew: () => void;
  onRename: (id: Id) => void;
  onDelete: (id: Id) => void;
  /** Gets the chips with `isOwn` in their new order. */
  onReorder: (ids: Id[]) => void;
}

/** The groups or categories of a list. The user filters by them and edits them here. */
export function ChipBar<Id extends ChipId>(props: ChipBarProps<Id>) {
  const { noun, chips, active, onPick, onNew, onRename, onDelete, onReorder } = props;
  const [dragged, setDragged] = useState<Id>();
  const [target, setTarget] = useState<Id>();

  const endDrag = () => {
    setDragged(undefined);
    setTarget(undefined);
  };
  /** `place` is the chip under the pointer. After a quick drop, `target` may not be updated yet. */
  const drop = (place: Id) => {
    if (dragged !== undefined && dragged !== place) {
      const own = chips.filter(({ isOwn }) => isOwn).map(({ id }) => id);
      const others = own.filter((id) => id !== dragged);
      onReorder(others.toSpliced(own.indexOf(place), 0, dragged));
    }
    endDrag();
  };
  return (
    <div className="chips" role="group" aria-label={noun}>
      {chips.map(({ id, isOwn, ...chip }) => {
        const own = { ...chip, isActive: id === active, onPick: () => onPick(id) };
        if (!isOwn) return <Chip key={`${typeof id}${id}`} {...own} />;
        const tool = (sign: ReactNode, what: string, run: (id: Id) => void) => (
          <button
            type="button"
            title={what}
            aria-label={`${what}：${chip.label}`}
            onClick={() => run(id)}
          >
            {sign}
          </button>
        );
        return (
          <div
            key={`${typeof id}${id}`}
            className="chip-own"
            draggable
            data-target={id === target || undefined}
            onDragStart={(event) => {
              event.dataTransfer.effectAllowed = 'move';
              setDragged(id);
            }}
            onDragOver={(event) => {
              if (dragged === undefined) return;
              event.preventDefault();
              setTarget(id === dragged ? undefined : id);
            }}
            onDragLeave={({ currentTarget, relatedTarget }) => {
              if (!currentTarget.contains(relatedTarget as Node | null)) setTarget(undefined);
            }}
            onDrop={() => drop(id)}
            onDragEnd={endDrag}
          >
            <Chip {...own}>
              <span className="chip-grip" title="拖动排序">
                ⠿
              </span>
            </Chip>
            <span className="chip-tools">
              {tool(<PencilIcon />, `修改${noun}名称`, onRename)}
              {tool(<CloseIcon />, `删除${noun}`, onDelete)}
            </span>
          </div>
        );
      })}
      <button type="button" className="chip chip-new" onClick={onNew}>
        ＋ 新建{noun}
      </button>
      <span className="chips-hint">
        <span>拖动{noun}可进行排序</span>
      </span>
    </div>
  );
}
