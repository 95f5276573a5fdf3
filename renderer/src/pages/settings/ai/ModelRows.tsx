/*
 * Editable rows for a provider's models. The component holds no copy of them: every edit builds a
 * new array and hands it to `onChange`, and the fields show what comes back through `models`. Rows
 * are identified by position, since ids are typed by the user and may be empty or equal for a
 * while.
 */
import type { AiModel } from '@vondrel/bridge';
import { firstClick } from '../../../lib/firstClick';
import { typedDigits } from '../../../lib/typedDigits';
import { CloseIcon } from '../../../ui/icons';

interface ModelRowsProps {
  models: readonly AiModel[];
  onChange: (models: AiModel[]) => void;
}

/**
 * An empty field gives `Number('')`, which is 0, and becomes undefined, so clearing a field
 * removes the limit. A typed 0 does the same; '32000' gives 32000.
 */
const tokens = (field: HTMLInputElement) => Number(typedDigits(field)) || undefined;

/** The models of a provider, one row of fields for each. */
export function ModelRows({ models, onChange }: ModelRowsProps) {
  // Copies just the row at `place` and leaves the others as they are. An undefined value in
  // `change` overwrites the former one, which is how optional fields are cleared.
  const set = (place: number, change: Partial<AiModel>) =>
    onChange(models.map((model, at) => (at === place ? { ...model, ...change } : model)));

  return (
    <div className="ai-models">
      <span>模型 ID（发给厂商的 model）</span>
      <span>显示名（仅界面展示，可空）</span>
      <span>上下文 tokens</span>
      <span>最大输出（可空）</span>
      <span />
      {models.map(({ id, name, contextWindow, maxTokens }, place) => (
        // New rows have no id until the user types one.
        // oxlint-disable-next-line react/no-array-index-key
        <div key={place} className="ai-model">
          <input
            className="field"
            aria-label="模型 ID"
            placeholder="模型 ID（如 deepseek-flash）"
            // Scrolls to the new row, which may be far below.
            autoFocus={id === ''}
            value={id}
            onChange={(event) => set(place, { id: event.target.value })}
          />
          <input
            className="field"
            aria-label="显示名"
            placeholder="显示名（可选）"
            value={name ?? ''}
            onChange={(event) => set(place, { name: event.target.value || undefined })}
          />
          <input
            className="field"
            aria-label="上下文 tokens"
            inputMode="numeric"
            placeholder="上下文 32000"
            value={contextWindow ?? ''}
            onChange={(event) => set(place, { contextWindow: tokens(event.target) })}
          />
          <input
            className="field"
            aria-label="最大输出"
            inputMode="numeric"
            placeholder="留空=厂商默认"
            title="最大输出（留空=厂商默认）"
            value={maxTokens ?? ''}
            onChange={(event) => set(place, { maxTokens: tokens(event.target) })}
          />
          <button
            type="button"
            className="btn-icon"
            title="移除该模型"
            aria-label="移除该模型"
            onClick={(event) =>
              firstClick(event, () => onChange(models.filter((_, at) => at !== place)))
            }
          >
            <CloseIcon />
          </button>
        </div>
      ))}
    </div>
  );
}
