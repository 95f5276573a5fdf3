export { startApp } from './app';
export type { RunningApp } from './app';
export { signIn, startOnline, unanswered } from './online';
export type { OnlineService } from './online';
export { ANSWER, startProvider } from './provider';
