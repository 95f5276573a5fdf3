/**
 * Lists the four log severities, from gravest to most detailed.
 */
export type LogLevel = 'error' | 'warn' | 'info' | 'debug';
