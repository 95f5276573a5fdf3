import type { CaseCategoryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { Modal } from '../../ui/Modal';
import { useCaseCategories } from './categoryDictionary';
import { CategoryLine, NameEntry } from './CategoryLine';
import { type CategoryOutcome, useCategoryEditing } from './useCategoryEditing';

/** The dialog in which the categories of both kinds of case are kept. */
export function CaseCategoryManager({ onClose }: { onClose: () => void }) {
  const { rows, counts, error } = useCaseCategories();
  const { isBusy, add, rename, remove, order } = useCategoryEditing();
  const [entry, setEntry] = useState('');
  const [edited, setEdited] = useState<{ id: number; text: string }>();
  const [message, setMessage] = useState<CategoryOutcome>();

  const unfiled = counts[''] ?? 0;
  const total = rows.reduce((sum, { name }) => sum + (counts[name] ?? 0), unfiled);
  const close = () => {
    if (!isBusy) onClose();
  };
  /** Tells how it went; whether it went well. */
  const tell = async (change: Promise<CategoryOutcome | undefined>) => {
    const outcome = await change;
    if (outcome) setMessage(outcome);
    return outcome?.kind === 'done';
  };
  const create = async () => {
    if (await tell(add(entry))) setEntry('');
  };
  const commit = async (row: CaseCategoryRow, text: string) => {
    if (await tell(rename(row, text))) setEdited(undefined);
  };
  const move = (from: number, to: number) => {
    const row = rows[from];
    if (row) void tell(order(rows.toSpliced(from, 1).toSpliced(to, 0, row)));
  };

  const footer = (
    <>
      <span
        className="hint category-total"
        title="「未分类」不是字典里的一项：指从未标过分类的案例（与「其他」是两回事）"
      >
        {`共 ${rows.length} 个分类 · 未分类 ${unfiled} 条 · 案例合计 ${total} 条`}
      </span>
      <button type="button" className="btn" disabled={isBusy} onClick={close}>
        关闭
      </button>
    </>
  );
  return (
    <Modal title="案例分类管理" width={540} onClose={close} footer={footer}>
      <p className="hint">
        分类字典<b>六爻与奇门共用一套</b>
        ：在这里新建的分类，六爻页与奇门页立刻都能选到。改名会一并更新该分类下的案例；删除后案例变为「未分类」（案例不会被删）。
      </p>
      <form
        className="category-new"
        onSubmit={(event) => {
          event.preventDefault();
          void create();
        }}
      >
        <input
          className="field"
          aria-label="新分类名"
          placeholder="新分类名（≤32 字；如：感情 / 事业 / 财运）"
          maxLength={40}
          value={entry}
          onChange={(event) => setEntry(event.target.value)}
        />
        <button type="submit" className="btn btn-primary" disabled={isBusy}>
          新建
        </button>
      </form>
      <p className="category-message" role="status" data-kind={error ? 'refused' : message?.kind}>
        {error || message?.text}
      </p>
      {rows.length === 0 && !error && <p className="hint">分类字典是空的（可在上方新建分类）。</p>}
      <ol className="category-rows">
        {rows.map((row, index) => (
          <li key={row.id}>
            <span className="category-place">{index + 1}</span>
            {edited?.id === row.id ? (
              <NameEntry
                text={edited.text}
                isBusy={isBusy}
                onChange={(text) => setEdited({ id: row.id, text })}
                onOk={() => void commit(row, edited.text)}
                onCancel={() => setEdited(undefined)}
              />
            ) : (
              <CategoryLine
                row={row}
                count={counts[row.name] ?? 0}
                isBusy={isBusy}
                onUp={index > 0 ? () => move(index, index - 1) : undefined}
                onDown={index < rows.length - 1 ? () => move(index, index + 1) : undefined}
                onRename={() => {
                  setEdited({ id: row.id, text: row.name });
                  setMessage(undefined);
                }}
                onDelete={() => void tell(remove(row))}
              />
            )}
          </li>
        ))}
      </ol>
    </Modal>
  );
}
