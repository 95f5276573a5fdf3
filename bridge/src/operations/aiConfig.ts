import { request } from '../declare';
import type { AiConfig, AiModel, AiProtocolInfo, AiProvider } from '../records/aiConfig';
import type { OkResult } from '../results';

export const aiConfig = {
  get: request<[], AiConfig>(),
  /** Presets from which the user can start. */
  templates: request<[], AiProvider[]>(),
  protocols: request<[], AiProtocolInfo[]>(),
  /** Resolves to the configuration as it was stored. */
  save: request<[cfg: AiConfig], AiConfig>(),
  fetchModels: request<
    [baseUrl: string, apiKey?: string | null, protocol?: string],
    OkResult<{ models: AiModel[] }>
  >(),
};

/**
 * API keys for the user's own providers, encrypted with the operating system's protected storage.
 */
export const byok = {
  listProviders: request<[], AiProvider[]>(),
  saveKey: request<[providerId: string, key: string], void>(),
  loadKey: request<[providerId: string], string | null>(),
  deleteKey: request<[providerId: string], void>(),
  hasKey: request<[providerId: string], boolean>(),
  /** Asks the first model of this provider, which need not be stored. */
  testConnection: request<[provider: AiProvider, apiKey?: string | null], OkResult>(),
  /** Whether the user wants questions to this provider, and its key, to go to this address. */
  isAgreed: request<[provider: AiProvider], boolean>(),
  agree: request<[providerId: string, baseUrl: string], void>(),
  /** The provider that the next question would go to, if the user has not agreed to its address. */
  providerToAgree: request<[], AiProvider | null>(),
};
