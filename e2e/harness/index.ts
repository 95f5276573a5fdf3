export { startApp } from './app';
export type { RunningApp } from './app';
export { signIn, startOnline } from './online';
export { ANSWER, startProvider } from './provider';
