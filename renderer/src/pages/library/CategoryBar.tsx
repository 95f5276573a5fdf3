/*
 * Shows the case categories as chips and lets the user add, rename, delete and reorder them. The
 * chip bar deals in names, so these are turned back into rows before anything is edited. A refused
 * deletion or reordering is told in a dialog, a refused name inside the name window, which then
 * stays open.
 */
import type { CaseCategoryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useCaseCategories } from '../../archive/cases/categoryDictionary';
import { caseCategoryChips } from '../../archive/cases/categoryNames';
import { useCategoryEditing } from '../../archive/cases/useCategoryEditing';
import type { Change } from '../../archive/manager/useChanges';
import { ChipBar } from '../../ui/ChipBar';
import { useDialog } from '../../ui/DialogProvider';
import { NameModal } from '../../ui/NameModal';

/**
 * Picking and editing are separate: the parent owns the active category, while edits go through
 * `useCategoryEditing`.
 */
interface CategoryBarProps {
  /** Null for all cases, the empty text for those without a category. */
  active: string | null;
  onPick: (category: string | null) => void;
}

/** The categories above the list of cases. */
export function CategoryBar({ active, onPick }: CategoryBarProps) {
  const { rows, counts } = useCaseCategories();
  const { remove, order } = useCategoryEditing();
  const { alert } = useDialog();
  /** The category to rename, or null for a new one. */
  const [named, setNamed] = useState<CaseCategoryRow | null>();

  // Undefined for names without a row, such as null for all cases. Callers have to skip those.
  const rowOf = (name: string | null) => rows.find((row) => row.name === name);
  // Speaks only of a refusal; a change that succeeds or has no outcome passes silently.
  const tellRefusal = async (change: Change) => {
    const outcome = await change;
    if (outcome?.kind === 'refused') await alert(outcome.text, '案例分类');
  };
  return (
    <>
      <ChipBar
        noun="分类"
        chips={caseCategoryChips(rows, counts).map(({ value, label, count, row }) => ({
          id: value,
          label,
          count,
          title: hintOf(value, label),
          isOwn: row !== undefined,
        }))}
        active={active}
        onPick={onPick}
        onNew={() => setNamed(null)}
        onRename={(name) => setNamed(rowOf(name))}
        onDelete={(name) => {
          const row = rowOf(name);
          if (row) void tellRefusal(remove(row));
        }}
        onReorder={(names) => void tellRefusal(order(names.flatMap((name) => rowOf(name) ?? [])))}
      />
      {named !== undefined && <CategoryName row={named} onClose={() => setNamed(undefined)} />}
    </>
  );
}

function hintOf(value: string | null, label: string): string {
  // Null has to be told from the empty text here: the first filters nothing, the second selects
  // cases without a category.
  if (value === null) return '不筛选：六爻 + 奇门的全部案例';
  return value === '' ? '只出「未分类」（从没标过分类的案例）' : `只出「${label}」的案例`;
}

/**
 * Mounted only while a name is being edited, so the field starts from the current name each time
 * it opens.
 */
function CategoryName({ row, onClose }: { row: CaseCategoryRow | null; onClose: () => void }) {
  const { add, rename, isBusy } = useCategoryEditing();
  const { alert } = useDialog();
  const [value, setValue] = useState(row?.name ?? '');
  const [error, setError] = useState('');

  const handleSaveCat = async () => {
    const outcome = await (row ? rename(row, value) : add(value));
    // Without an outcome the window stays open and the text is kept.
    if (!outcome) return;
    // The text stays for correction, and the message goes away with the next edit.
    if (outcome.kind === 'refused') return setError(outcome.text);
    onClose();
    // The window is closed by now, so the message doesn't lie on top of it.
    if (outcome.isKnown) await alert(outcome.text, '案例分类');
  };
  return (
    <NameModal
      title={row ? '修改分类' : '新建分类'}
      placeholder="分类名称"
      value={value}
      error={error}
      okDisabled={isBusy || !value.trim()}
      onChange={(text) => {
        // The old message referred to the previous text.
        setValue(text);
        setError('');
      }}
      onOk={() => void handleSaveCat()}
      onClose={onClose}
    />
  );
}
