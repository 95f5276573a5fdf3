export { startApp } from './app';
export { startForTest } from './forTest';
export type { RunningApp } from './app';
export { pressForLogin, changeAccount, signIn, startOnline, unanswered } from './online';
export { ANSWER, startProvider } from './provider';
