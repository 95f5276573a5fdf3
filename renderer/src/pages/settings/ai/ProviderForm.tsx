/*
 * Draws the form for adding or editing a provider, while `useProviderForm` holds the draft, the
 * key and the running request. Fields write partial changes through `set`, and the buttons start
 * fetching models, testing or saving. The mode decides what is shown: a preset is picked from a
 * list, the other modes have id and name fields, and the id is locked when editing. Custom
 * providers show address and protocol openly, while the others have the address under the advanced
 * settings.
 */
import type { AiProtocol, AiProtocolInfo } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { FormRow } from '../../../ui/FormRow';
import { ChevronDown, ChevronRight } from '../../../ui/icons';
import { ModelRows } from './ModelRows';
import { useProviderForm } from './useProviderForm';
import type { ProviderFormOptions } from './useProviderForm';

interface ProviderFormProps extends ProviderFormOptions {
  /**
   * Kept apart from the other options because just the protocol select needs it; the hook receives
   * everything else unchanged.
   */
  protocols: readonly AiProtocolInfo[];
}

/** The form for one of the user's own providers: its address, key and models. */
export function ProviderForm({ protocols, ...options }: ProviderFormProps) {
  const { mode, edited, presets, onClose } = options;
  // `busy` names the running request and disables fetching, testing and saving together, so that
  // they can't overlap. Cancelling and editing the fields stay possible meanwhile.
  const {
    draft,
    set,
    isCustom,
    hasOwnAddress,
    formKey,
    setFormKey,
    busy,
    formHint,
    fetchModelsForDraft,
    testDraft,
    saveForm,
  } = useProviderForm(options);
  const [isOpened, setOpened] = useState(false);
  // While `hasOwnAddress` is true the section stays open and its toggle is disabled, so an address
  // that differs from the default can't be hidden from the user.
  const showAdvanced = isOpened || hasOwnAddress;
  // Undefined while the list is loading, if it failed to load, or if it lacks this protocol. The
  // hint and the endpoint below then fall back to a general text and the protocol's id.
  const protocol = protocols.find(({ id }) => id === draft.protocol);
  const form = useRef<HTMLFormElement>(null);
  // Runs once per opening, because the parent gives every opening a new key and so mounts a new
  // form. The form appears below the list and may be out of view; 'nearest' scrolls no further
  // than needed.
  useEffect(() => {
    form.current?.scrollIntoView({ block: 'nearest' });
    // Takes the first field that can be typed in or picked from: the preset select for a preset,
    // the id for a custom provider, and the name when editing, as the id is disabled then.
    // `preventScroll` keeps the focus from moving the page again after the scroll above.
    form.current?.querySelector<HTMLElement>('.field:enabled')?.focus({ preventScroll: true });
  }, []);

  // Later checks win: an edited provider's name replaces both other titles.
  let title = '添加提供方';
  if (mode === 'custom') title = '自定义提供方';
  if (edited) title = `编辑提供方 · ${edited.name}`;

  return (
    <form
      ref={form}
      className="ai-form"
      aria-label={title}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page. Pressing
        // Enter in a field also arrives here, except while a request runs, since the disabled
        // submit button blocks that too.
        event.preventDefault();
        void saveForm();
      }}
    >
      <h3>{title}</h3>
      {mode === 'preset' && (
        <FormRow label="提供方">
          <select
            className="field"
            aria-label="提供方预设"
            value={draft.id}
            onChange={(event) => {
              const chosen = presets.find(({ id }) => id === event.target.value);
              // The preset replaces id, name, address and protocol, but models already entered are
              // kept. `models` has to come after the spread to override any that the preset
              // brings.
              if (chosen) set({ ...chosen, models: draft.models });
            }}
          >
            {presets.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </select>
        </FormRow>
      )}
      {mode !== 'preset' && (
        <>
          <FormRow label="Provider ID" note="以小写字母开头的标识，用来区分各个提供方。">
            <input
              className="field"
              aria-label="Provider ID"
              placeholder="acme-gateway"
              value={draft.id}
              disabled={mode === 'edit'}
              onChange={(event) => set({ id: event.target.value })}
            />
          </FormRow>
          <FormRow label="显示名称">
            <input
              className="field"
              aria-label="显示名称"
              placeholder="显示名称"
              value={draft.name}
              onChange={(event) => set({ name: event.target.value })}
            />
          </FormRow>
        </>
      )}
      {isCustom && (
        <>
          <FormRow
            label="API 地址"
            note="「API 地址」填到 /v1 这一层即可（粘贴完整端点也会自动去掉 /chat/completions、/responses、/messages 后缀）。"
          >
            <input
              className="field"
              aria-label="API 地址"
              placeholder="https://gateway.example.com/v1"
              value={draft.baseUrl}
              onChange={(event) => set({ baseUrl: event.target.value })}
            />
          </FormRow>
          <FormRow
            label="API 协议"
            note={protocol?.hint ?? '协议决定请求走哪种接口格式；不确定就用 openai-completions'}
          >
            <select
              className="field"
              aria-label="API 协议"
              value={draft.protocol}
              onChange={(event) => set({ protocol: event.target.value as AiProtocol })}
            >
              {protocols.map(({ id, label }) => (
                <option key={id} value={id}>
                  {label}
                </option>
              ))}
              {protocols.length === 0 && <option>{draft.protocol}</option>}
            </select>
            <span className="hint">实际请求：{protocol?.endpoint ?? draft.protocol}</span>
          </FormRow>
        </>
      )}
      <FormRow label="API 密钥">
        <input
          type="password"
          className="field"
          aria-label="API 密钥"
          autoComplete="off"
          placeholder={draft.requiresKey ? '输入 API 密钥' : '此提供方不需要密钥'}
          value={formKey}
          onChange={(event) => setFormKey(event.target.value)}
        />
      </FormRow>
      {!isCustom && (
        <FormRow label="">
          <button
            type="button"
            className="link"
            aria-expanded={showAdvanced}
            disabled={hasOwnAddress}
            onClick={() => setOpened(!isOpened)}
          >
            {showAdvanced ? <ChevronDown /> : <ChevronRight />} 自定义设置
          </button>
        </FormRow>
      )}
      {!isCustom && showAdvanced && (
        <FormRow label="API 地址">
          <input
            className="field"
            aria-label="API 地址"
            placeholder="提供方默认（留空即用适配器默认地址；中转站/代理在此填）"
            value={draft.baseUrl}
            onChange={(event) => {
              // Stays open if the preset's own address is typed.
              setOpened(true);
              set({ baseUrl: event.target.value });
            }}
          />
        </FormRow>
      )}
      <FormRow label="模型目录">
        <button
          type="button"
          className="link"
          disabled={busy !== undefined}
          onClick={() => void fetchModelsForDraft()}
        >
          {busy === 'models' ? '获取中…' : '获取可用模型'}
        </button>
        {draft.models.length === 0 && (
          <p className="hint">
            至少要有一个模型才能提问：点「获取可用模型」，或点「添加模型」填入模型 ID。
          </p>
        )}
      </FormRow>
      {draft.models.length > 0 && (
        <ModelRows models={draft.models} onChange={(models) => set({ models })} />
      )}
      <footer className="ai-buttons">
        <button
          type="button"
          className="btn"
          onClick={() => set({ models: [...draft.models, { id: '' }] })}
        >
          添加模型
        </button>
        <span className="ai-hint" role="status">
          {formHint}
        </span>
        <button type="button" className="btn" onClick={onClose}>
          取消
        </button>
        <button
          type="button"
          className="btn"
          disabled={busy !== undefined}
          onClick={() => void testDraft()}
        >
          {busy === 'test' ? '测试中…' : '测试连通'}
        </button>
        <button className="btn btn-primary" disabled={busy !== undefined}>
          {mode === 'edit' ? '保存' : '创建提供方'}
        </button>
      </footer>
    </form>
  );
}
