import type { HandlersOf } from '../registry/bind';
import { cancelChat, followChat, moveAnswer, startChat } from './chat';
import { probeByokConnection } from './channels/probe';
import { compact } from './compact';
import { fetchProviderModels } from './config/fetchModels';
import { deleteKey, hasKey, loadKey, saveKey } from './config/keys';
import { PROVIDER_TEMPLATES } from './config/presets';
import { loadAiConfig, saveAiConfig } from './config/store';
import { resolveByokTarget } from './config/target';
import { AI_PROTOCOLS } from './protocols/protocols';

export const aiHandlers: HandlersOf<'ai'> = {
  chat: { fromPage: startChat },
  moveAnswer,
  cancel: cancelChat,
  follow: { fromPage: followChat },
  compact,
};

export const aiConfigHandlers: HandlersOf<'aiConfig'> = {
  get: loadAiConfig,
  templates: () => [...PROVIDER_TEMPLATES],
  protocols: () => AI_PROTOCOLS,
  save: saveAiConfig,
  fetchModels: fetchProviderModels,
};

export const byokHandlers: HandlersOf<'byok'> = {
  listProviders: () => loadAiConfig().providers,
  saveKey,
  loadKey,
  deleteKey,
  hasKey,
  async testConnection(providerId, modelId) {
    const target = resolveByokTarget(loadAiConfig(), { providerId, modelId });
    if (target.error !== undefined) return { ok: false, error: target.error };
    const key = loadKey(target.provider.id);
    if (!key && target.provider.requiresKey) return { ok: false, error: '未配置 API Key' };
    return probeByokConnection(target.provider, target.modelId, key);
  },
};
