export { startApp } from './app';
export { startForTest } from './forTest';
export type { RunningApp } from './app';
export { signIn, startOnline, unanswered } from './online';
export { ANSWER, startProvider } from './provider';
