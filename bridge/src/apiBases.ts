import bases from './apiBases.json';

const { packs, ...service } = bases;

export type ApiEnv = keyof typeof service;

/** The addresses of the online service. An environment for which this build has none is empty. */
export const API_BASES: Readonly<Record<ApiEnv, string>> = service;

/** Where books and entry packs are published, ending in /knowledge. Empty while there is none. */
export const KB_BASE: Readonly<Record<Exclude<ApiEnv, 'local'>, string>> = packs;
