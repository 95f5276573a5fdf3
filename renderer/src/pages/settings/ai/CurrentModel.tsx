/*
 * Two linked selects for the provider and model that answer, with a note on what is really sent.
 * The selection is derived from the configuration by `currentOf`, not kept here, so a choice shows
 * once `onChoose` has updated the store.
 */
import type { AiConfig, AiModel } from '@vondrel/bridge';
import { FormRow } from '../../../ui/FormRow';
import { currentOf } from './draft';

/** The context window that questions assume if a model has none configured. */
const USUAL_CONTEXT = 32_000;

interface CurrentModelProps {
  config: AiConfig;
  /**
   * Without a model id, the store takes the provider's first model that has a non-empty id.
   * Changing the provider relies on this.
   */
  onChoose: (providerId: string, modelId?: string) => void;
}

/** Chooses the provider and the model that answer questions. */
export function CurrentModel({ config, onChoose }: CurrentModelProps) {
  const { providers } = config;
  // Either can be undefined: a provider without models has no current model, and then a hint
  // replaces the second select and `SentModel` is left out.
  const { curProvider, curModel } = currentOf(config);
  if (providers.length === 0)
    return (
      <p className="ai-notice">
        还没有提供方 —— 用下面的入口添加：内置适配器端点，或自定义端点（中转站 / 本地模型）。
      </p>
    );

  return (
    <FormRow label="当前模型">
      <select
        className="field"
        aria-label="提供方"
        value={curProvider?.id ?? ''}
        onChange={(event) => onChoose(event.target.value)}
      >
        {providers.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
      {curProvider?.models.length ? (
        <select
          className="field"
          aria-label="模型"
          value={curModel?.id ?? ''}
          onChange={(event) => onChoose(curProvider.id, event.target.value)}
        >
          {curProvider.models.map(({ id, name }) => (
            <option key={id} value={id}>
              {name ? `${name} ｜ ID: ${id}` : `ID: ${id}`}
            </option>
          ))}
        </select>
      ) : (
        <span className="hint">该提供方还没有模型 —— 点「编辑」添加</span>
      )}
      {curModel && <SentModel model={curModel} />}
    </FormRow>
  );
}

/**
 * Separates the id, which goes to the vendor, from the display name, which does not. A missing
 * context window is shown with the assumed 32000, while a missing output limit is not mentioned.
 */
function SentModel({ model: { id, name, contextWindow, maxTokens } }: { model: AiModel }) {
  return (
    <p className="form-note">
      实际发送给厂商的 <code>model</code>：<code>{id}</code>
      {name && (
        <>
          （显示名 <b>{name}</b> 只用于界面展示）
        </>
      )}
      {contextWindow
        ? ` · 上下文 ${contextWindow} tokens`
        : ` · 上下文未填（按 ${USUAL_CONTEXT} 处理）`}
      {maxTokens && ` · 最大输出 ${maxTokens}`}
    </p>
  );
}
