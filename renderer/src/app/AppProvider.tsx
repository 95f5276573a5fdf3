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
  /** Only the main window has pages, and remembers its tabs. */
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
 * One field, or a value inside of one: `useApp((app) => app.page)`. The component draws again only
 * when that value changes, so `select` gives what is stored and builds nothing new.
 */
export function useApp<Value>(select: (app: AppState) => Value): Value {
  const { store } = useAppContext();
  return useSyncExternalStore(store.subscribe, () => select(store.get()));
}

/** Everything that changes the state; never draws a component again. */
export function useActions(): AppActions {
  return useAppContext().actions;
}

/** For event handlers that need more than the component shows: reads the state as it is now. */
export function useReadApp(): () => AppState {
  return useAppContext().store.get;
}
