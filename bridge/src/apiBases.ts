import bases from './apiBases.json';

export type ApiEnv = keyof typeof bases;

/** Where the online service is reached; an environment that this build has no address for is empty. */
export const API_BASES: Readonly<Record<ApiEnv, string>> = bases;
