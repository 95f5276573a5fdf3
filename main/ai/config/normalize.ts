/*
 * Turns stored, typed or damaged settings into a configuration that the rest can rely on. Lists
 * are cleaned from the inside out: each provider cleans its own fields and models, then repeated
 * ids are dropped, and last the default is checked against what remains. Unusable values are
 * replaced or left out.
 */
import type { AiConfig, AiModel, AiProtocol, AiProtocolInfo, AiProvider } from '@vondrel/bridge';
import { listOf, nameOf } from '../protocols/fields';
import { AI_PROTOCOLS, PROTOCOLS } from '../protocols/protocols';
import { DEFAULT_PROTOCOL, PROVIDER_TEMPLATES } from './presets';

type Loose<Record> = { [Field in keyof Record]?: unknown } | null | undefined;

/**
 * '/completions' must come last. If it were found first in '/v1/chat/completions', '/v1/chat'
 * would remain.
 */
const ENDPOINTS = [...Object.values(PROTOCOLS).map(({ chatPath }) => chatPath), '/completions'];

/** After one of these marks, the address beside a name would be shown backwards. */
const DIRECTIONS = /[\u202a-\u202e\u2066-\u2069]/g;

/**
 * Marks go before the trimming, so that spaces beside them go as well.
 */
const textOf = (value: unknown) => nameOf(value).replace(DIRECTIONS, '').trim();
export const withoutSlashes = (address: string) => address.trim().replace(/\/+$/, '');

/** Also accepts the names that were stored before 1.0.0. */
export function normalizeProtocol(value: unknown): AiProtocol {
  const name = textOf(value).toLowerCase();
  const isNamed = ({ id }: AiProtocolInfo) =>
    id === name || PROTOCOLS[id].otherNames.includes(name);
  // An unknown name gives the default protocol and no error.
  return AI_PROTOCOLS.find(isNamed)?.id ?? DEFAULT_PROTOCOL;
}

/** Also accepts a whole endpoint address, since people copy it from a provider's pages. */
export function normalizeBaseUrl(address: unknown): string {
  const given = withoutSlashes(textOf(address));
  // Lower case serves only for the comparison; the address keeps its own spelling.
  const endpoint = ENDPOINTS.find((path) => given.toLowerCase().endsWith(path)) ?? '';
  return withoutSlashes(given.slice(0, given.length - endpoint.length));
}

/** Turns stored or entered data into a valid configuration. */
export function normalize(given: Loose<AiConfig>): AiConfig {
  // Ids are compared after cleaning, so ' a ' and 'a' count as the same. `Object` turns null into
  // an empty object, whose fields can be read.
  const providers = distinct(listOf(given?.providers).map((one) => providerOf(Object(one))));
  const { providerId, modelId } = Object(given?.default) as Record<string, unknown>;
  const chosen = providers.find(({ id }) => id === providerId);
  const model = chosen?.models.find(({ id }) => id === modelId);
  // A default needs both its provider and its model; half of one is dropped.
  if (!chosen || !model) return { version: 1, providers };
  return { version: 1, providers, default: { providerId: chosen.id, modelId: model.id } };
}

function providerOf(given: NonNullable<Loose<AiProvider>>): AiProvider {
  const id = textOf(given.id);
  const isPreset = PROVIDER_TEMPLATES.some((template) => template.id === id);
  // A key is required unless the value is exactly false. A given `preset` wins over the templates,
  // so a stored false stays false.
  return {
    id,
    name: textOf(given.name) || id,
    protocol: normalizeProtocol(given.protocol),
    baseUrl: normalizeBaseUrl(given.baseUrl),
    requiresKey: given.requiresKey !== false,
    ...((given.preset ?? isPreset) === true && { preset: true }),
    models: distinct(listOf(given.models).map((one) => modelOf(Object(one)))),
  };
}

function modelOf(given: NonNullable<Loose<AiModel>>): AiModel {
  const name = nameOf(given.name);
  const remark = nameOf(given.remark);
  const contextWindow = wholeAboveZero(given.contextWindow);
  const maxTokens = wholeAboveZero(given.maxTokens);
  // Optional fields without a usable value are left out entirely, so they don't appear as
  // undefined.
  return {
    id: textOf(given.id),
    ...(name && { name }),
    ...(contextWindow && { contextWindow }),
    ...(maxTokens && { maxTokens }),
    ...(remark && { remark }),
  };
}

/**
 * '64000.7' gives 64000. 0.5 is rounded down to 0 and so gives undefined, as do null, negative
 * numbers and text without a number.
 */
export function wholeAboveZero(value: unknown): number | undefined {
  const number = Math.floor(Number(value));
  return Number.isFinite(number) && number > 0 ? number : undefined;
}

/** Drops items without an id. Of items with the same id the first is kept. */
export function distinct<Item extends { id: string }>(items: Item[]): Item[] {
  // The empty id counts as known from the start, which drops items without one. `add` returns the
  // set, which is truthy, so a new item is kept and remembered in one step.
  const known = new Set(['']);
  return items.filter(({ id }) => !known.has(id) && known.add(id));
}
