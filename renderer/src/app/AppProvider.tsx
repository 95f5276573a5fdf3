import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { type App, type AppActions, createApp } from './createApp';
import type { AppState } from './state';
import { offerToTests } from '../lib/offerToTests';

const AppContext = createContext<App | null>(null);

interface AppProviderProps {
  /** Only the main window shows all pages and remembers its tabs. */
  isMainWindow?: boolean;
  children: ReactNode;
}

/** The state of one window. */
export function AppProvider({ isMainWindow = false, children }: AppProviderProps) {
  const [app] = useState(() => createApp(isMainWindow));
  offerToTests({ app });
  useEffect(() => app.start(), [app]);
  return <AppContext value={app}>{children}</AppContext>;
}

function useAppContext(): App {
  const app = useContext(AppContext);
  if (!app) throw new Error('useApp must be used within AppProvider');
  return app;
}

/**
 * Reads one field of the state, or a value in it: `useApp((app) => app.page)`. The component
 * renders again only if that value has changed, so `select` must not build new objects.
 */
export function useApp<Value>(select: (app: AppState) => Value): Value {
  const { store } = useAppContext();
  return useSyncExternalStore(store.subscribe, () => select(store.get()));
}

/** All functions that change the state. They never change, so this hook causes no renders. */
export function useActions(): AppActions {
  return useAppContext().actions;
}

/** For event handlers that need more state than the component shows: returns the current state. */
export function useReadApp(): () => AppState {
  return useAppContext().store.get;
}
