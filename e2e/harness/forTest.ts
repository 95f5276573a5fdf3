import { onTestFinished } from 'vitest';
import { startApp, type RunningApp, type StartOptions } from './app';

/** Starts an application for the running test. It ends with the test, if not before. */
export async function startForTest(options?: StartOptions): Promise<RunningApp> {
  const app = await startApp(options);
  onTestFinished(async () => {
    await app.quit();
  });
  return app;
}
