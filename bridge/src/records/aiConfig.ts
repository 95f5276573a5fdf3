export type AiProtocol = 'openai-completions' | 'openai-responses' | 'anthropic-messages';

/** A protocol as the settings page explains it. */
export interface AiProtocolInfo {
  id: AiProtocol;
  label: string;
  endpoint: string;
  hint: string;
}

export interface AiModel {
  /** As the provider names it. */
  id: string;
  name?: string;
  /** Tokens, like the one below. */
  contextWindow?: number;
  /** The longest answer. */
  maxTokens?: number;
  remark?: string;
}

/** A provider that the user reaches with a key of their own. */
export interface AiProvider {
  id: string;
  name: string;
  protocol: AiProtocol;
  baseUrl: string;
  requiresKey: boolean;
  /** Made from a preset. */
  preset?: boolean;
  models: AiModel[];
}

export interface AiConfig {
  version: 1;
  providers: AiProvider[];
  default?: { providerId: string; modelId: string };
}
