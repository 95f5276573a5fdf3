import type { AiConfig, AiModel, AiProvider } from '@vondrel/bridge';
import { isWebAddress } from '@vondrel/bridge';

/** The provider and the model that answer questions. */
export function currentOf({ providers, default: chosen }: AiConfig) {
  const curProvider = providers.find(({ id }) => id === chosen?.providerId);
  const curModel = curProvider?.models.find(({ id }) => id === chosen?.modelId);
  return { curProvider, curModel };
}

/** Selects a provider if there is any, and one of its models if it has any. */
export function syncDefault(config: AiConfig): AiConfig {
  const { providers, default: chosen } = config;
  const provider = providers.find(({ id }) => id === chosen?.providerId) ?? providers[0];
  if (!provider) return config;
  const model =
    provider.models.find(({ id }) => id === chosen?.modelId) ??
    provider.models.find(({ id }) => id !== '');
  return { ...config, default: { providerId: provider.id, modelId: model?.id ?? '' } };
}

/** The wanted id; if another provider has it, a number is added. */
export function uniqueId(wanted: string, providers: readonly AiProvider[]): string {
  const base = wanted.trim() || 'provider';
  const isTaken = (id: string) => providers.some((provider) => provider.id === id);
  let id = base;
  for (let number = 2; isTaken(id); number++) id = `${base}-${number}`;
  return id;
}

/**
 * The provider as it was entered. One from a preset has the preset's address unless the user
 * entered another.
 */
export function resolveDraft(draft: AiProvider, preset: AiProvider | undefined): AiProvider {
  const id = draft.id.trim();
  return {
    ...draft,
    id,
    name: draft.name.trim() || id,
    baseUrl: (draft.baseUrl.trim() || preset?.baseUrl || '').replace(/\/+$/, ''),
    models: draft.models
      .map((model) => ({ ...model, id: model.id.trim() }))
      .filter((model) => model.id !== ''),
  };
}

/** Why a provider can't be saved like this; empty if it can. */
export function refusalOf({ id, baseUrl }: AiProvider, isCustom: boolean): string {
  if (!id) return '请填 Provider ID（小写字母开头，如 acme-gateway）';
  if (!/^[\w.-]+$/.test(id)) return 'Provider ID 只能包含字母/数字/._-';
  if (isWebAddress(baseUrl)) return '';
  return isCustom
    ? '请填 API 地址（http:// 或 https:// 开头）'
    : '该适配器默认地址不可用，请在「自定义设置」里填 API 地址';
}

/**
 * The user's own models, followed by new ones from the list. The list only fills their empty
 * fields.
 */
export function mergeModels(own: readonly AiModel[], listed: readonly AiModel[]): AiModel[] {
  const byId = new Map(listed.map((model) => [model.id.trim(), model]));
  const filled = own.map((model) => {
    const known = byId.get(model.id.trim());
    if (!known) return model;
    return {
      ...model,
      name: model.name || known.name,
      contextWindow: model.contextWindow || known.contextWindow,
      maxTokens: model.maxTokens || known.maxTokens,
    };
  });
  const ids = new Set(own.map(({ id }) => id.trim()));
  const added = [...byId.values()]
    .filter(({ id }) => !ids.has(id.trim()))
    .map(({ id, name, contextWindow, maxTokens }) => ({ id, name, contextWindow, maxTokens }));
  return [...filled, ...added];
}
