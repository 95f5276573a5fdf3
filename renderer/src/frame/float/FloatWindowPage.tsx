import { type ComponentType, useEffect, useState } from 'react';
import { AppProvider, type AppState, useApp } from '../../app';
import { readAhead } from '../../app/readAhead';
import { asShown } from '../../lib/chinese/display';
import { loadKept } from '../../lib/kept';
import { ErrorBoundary } from '../ErrorBoundary';
import { LoginHost } from '../login/LoginHost';
import { useShownScript } from '../useShownScript';
import { useKeepFailure } from '../useKeepFailure';
import { FLOAT_BODIES } from './bodies';
import { openPayload } from './payload';
import './FloatWindowPage.css';

type Shown = { Body: ComponentType | undefined; isTorn: boolean } | { error: string };

/** The page of a floating window. It has its own app state. */
export function FloatWindowPage() {
  useKeepFailure();
  const [shown, setShown] = useState<Shown | null>(null);
  useEffect(() => {
    Promise.all([takePayload(), readAhead(), loadKept()]).then(
      ([taken]) => setShown(taken),
      (error: unknown) => setShown({ error: `加载失败：${String(error)}` }),
    );
  }, []);

  if (!shown) return <p className="float-note">加载中...</p>;
  if ('error' in shown) return <p className="float-note float-error selectable">{shown.error}</p>;
  const { Body, isTorn } = shown;
  return (
    <AppProvider>
      <CloseWhenEmpty />
      <WindowTexts />
      {isTorn && <KeepTabs />}
      <LoginHost />
      {/* The tabs are in the state outside the boundary, because this window may hold the only copy
          of an unsaved chart. */}
      <ErrorBoundary>{Body && <Body />}</ErrorBoundary>
    </AppProvider>
  );
}

/** The main process gives the payload only once to each page of a window. */
async function takePayload(): Promise<Shown> {
  let payload: unknown;
  try {
    const answer = await desk.window.getFloatPayload();
    if (!answer.ok || !answer.payload) {
      const reason = answer.ok ? undefined : answer.error;
      return { error: `加载失败：${reason || '获取数据失败'}` };
    }
    payload = answer.payload;
  } catch (error) {
    return { error: `加载失败：${String(error)}` };
  }
  const opened = openPayload(payload);
  if ('error' in opened) return opened;
  // The app state starts with these tabs, not with the stored session of the main window.
  globalThis.__VDL_SESSION_OVERRIDE__ = opened.session;
  return { Body: await FLOAT_BODIES[opened.body]?.(), isTorn: opened.body !== 'study' };
}

const hasNoTabs = ({ tabs, qimenTabs, liuyaoTabs }: AppState) =>
  tabs.length + qimenTabs.length + liuyaoTabs.length === 0;

/** Closes the window after its last tab was closed or moved back to the main window. */
function CloseWhenEmpty() {
  const empty = useApp(hasNoTabs);
  useEffect(() => {
    const floatId = new URLSearchParams(location.search).get('floatId');
    if (empty && floatId) void desk.window.closeFloat(floatId);
  }, [empty]);
  return null;
}

const caseNameOf = ({ qimenTabs, liuyaoTabs }: AppState) => (qimenTabs[0] ?? liuyaoTabs[0])?.name;

/** The window keeps its first title until its person or board is renamed. */
function WindowTexts() {
  useShownScript();
  const person = useApp((app) => app.activeTab?.name);
  const title = useApp(caseNameOf);
  const complex = useApp((app) => app.complex);
  useEffect(() => {
    if (person) document.title = `${asShown('命盘')} · ${person}`;
    else if (title) document.title = asShown(title);
  }, [person, title, complex]);
  return null;
}

/**
 * Reports the tabs to the main process. If the application ends now, the main window gets them at
 * the next start.
 */
function KeepTabs() {
  const tabs = useApp((app) => app.tabs);
  const qimenTabs = useApp((app) => app.qimenTabs);
  const liuyaoTabs = useApp((app) => app.liuyaoTabs);
  useEffect(
    () => desk.window.keepTabs({ tabs, qimenTabs, liuyaoTabs }),
    [tabs, qimenTabs, liuyaoTabs],
  );
  return null;
}
