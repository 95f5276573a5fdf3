import { request } from '../declare';
import type { AiConfig, AiModel, AiProtocolInfo, AiProvider } from '../records/aiConfig';
import type { OkResult } from '../results';

export const aiConfig = {
  get: request<[], AiConfig>(),
  /** Providers to begin with. */
  templates: request<[], AiProvider[]>(),
  protocols: request<[], AiProtocolInfo[]>(),
  /** Answers what was stored. */
  save: request<[cfg: AiConfig], AiConfig>(),
  fetchModels: request<
    [baseUrl: string, apiKey?: string | null, protocol?: string],
    OkResult<{ models: AiModel[] }>
  >(),
};

/** Keys of the user's own providers, locked up by the operating system. */
export const byok = {
  listProviders: request<[], AiProvider[]>(),
  saveKey: request<[providerId: string, key: string], void>(),
  loadKey: request<[providerId: string], string | null>(),
  deleteKey: request<[providerId: string], void>(),
  hasKey: request<[providerId: string], boolean>(),
  testConnection: request<[providerId: string, modelId: string], OkResult>(),
};
