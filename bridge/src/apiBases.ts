import bases from './apiBases.json';

export type ApiEnv = keyof typeof bases;

/** The addresses of the online service. An environment for which this build has none is empty. */
export const API_BASES: Readonly<Record<ApiEnv, string>> = bases;
