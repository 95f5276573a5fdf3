/*
 * Connects the page's calls for chat, AI configuration and the user's own providers to the
 * functions that carry them out. Most entries pass straight through. Those under `fromPage` also
 * receive the sender, and only the connection test has steps of its own.
 */
import type { HandlersOf } from '../lib/handlersOf';
import { cancelChat, followChat, followReport, startChat } from './chat';
import { probeByokConnection } from './channels/probe';
import { compact } from './compact';
import { agree, isAgreed } from './config/addresses';
import { fetchProviderModels } from './config/fetchModels';
import { deleteKey, hasKey, loadKey, saveKey } from './config/keys';
import { normalize } from './config/normalize';
import { PROVIDER_TEMPLATES } from './config/presets';
import { loadAiConfig, saveAiConfig } from './config/store';
import { resolveByokTarget } from './config/target';
import { AI_PROTOCOLS } from './protocols/protocols';
import { providerToAgree } from './route';

export const aiHandlers: HandlersOf<'ai'> = {
  chat: { fromPage: startChat },
  cancel: cancelChat,
  follow: { fromPage: followChat },
  followReport: { fromPage: followReport },
  compact,
};

export const aiConfigHandlers: HandlersOf<'aiConfig'> = {
  get: loadAiConfig,
  // A new array, since the templates are a readonly list; the provider objects in it are still the
  // shared ones.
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
  isAgreed,
  agree,
  providerToAgree,
  // Tests the provider as given, without saving it or reading the stored configuration. The key
  // also comes from the caller, so a stored one is not looked up here.
  async testConnection(given, key = null) {
    const config = normalize({ providers: [given] });
    // Only the first model is tried, even if the provider has several.
    const selection = { providerId: given.id, modelId: given.models[0]?.id };
    const target = resolveByokTarget(config, selection);
    if (target.error !== undefined) return { ok: false, error: target.error };
    // A provider with `requiresKey` false, such as the Ollama template, is probed with a null key.
    if (!key && target.provider.requiresKey) return { ok: false, error: '未配置 API Key' };
    return probeByokConnection(target.provider, target.modelId, key);
  },
};
