export { startApp } from './app';
export type { RunningApp } from './app';
