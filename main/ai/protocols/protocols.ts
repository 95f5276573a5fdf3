/*
 * Maps each protocol id to the object that implements it, and derives from that table the list
 * shown on the settings page.
 */
import type { AiProtocol, AiProtocolInfo } from '@vondrel/bridge';
import { anthropicMessages } from './anthropicMessages';
import { openaiCompletions } from './openaiCompletions';
import { openaiResponses } from './openaiResponses';
import type { Protocol } from './protocol';

/**
 * The `Record` type makes an id without an entry fail to compile.
 */
export const PROTOCOLS: Record<AiProtocol, Protocol> = {
  'openai-completions': openaiCompletions,
  'openai-responses': openaiResponses,
  'anthropic-messages': anthropicMessages,
};

/** As the settings page explains them. */
export const AI_PROTOCOLS = Object.entries(PROTOCOLS).map(
  ([id, { root, chatPath, hint }]): AiProtocolInfo => ({
    id: id as AiProtocol,
    label: id,
    endpoint: `POST ${root('{API 地址}')}${chatPath}`,
    hint,
  }),
);
