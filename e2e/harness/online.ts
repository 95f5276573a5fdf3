import type { Locator, Page } from 'playwright-core';
import { startService } from '../../service/service';
import type { RunningService, ServiceOptions } from '../../service/service';
import { appOf, isSettled } from './appState';

/** Starts an online service; an application that gets `env` connects to it. */
export async function startOnline(options?: ServiceOptions) {
  const service = await startService(options);
  return {
    ...service,
    env: { VDL_API_ENV: 'local', VONDREL_SERVICE_PORT: String(service.port) },
  };
}

export type OnlineService = Awaited<ReturnType<typeof startOnline>>;

/** How many requests, such as payments, have no answer that the user has seen. */
export const unanswered = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const keys = Object.keys(await desk.kept.getAll());
    return keys.filter((key) => key.startsWith('unanswered:')).length;
  });

type Codes = Pick<RunningService, 'codeFor'>;

async function logIn(page: Page, service: Codes, phone: string) {
  const sent = await page.evaluate((number) => desk.auth.sendVcode(number), phone);
  if (!sent.ok) throw new Error(sent.error);
  const login = [phone, service.codeFor(phone), sent.verifyNo] as const;
  return page.evaluate(([number, code, no]) => desk.auth.login(number, code, no), login);
}

/** Signs in without the dialog, then reloads the page so that it reads the login. */
export async function signIn(page: Page, service: Codes, phone = '13800138000'): Promise<void> {
  await logIn(page, service, phone);
  await page.reload();
  await isSettled(page);
}

/** Another account signs in while the page is at work. */
export async function changeAccount(page: Page, service: Codes, phone: string): Promise<void> {
  const user = await logIn(page, service, phone);
  await (await appOf(page)).evaluate(({ actions }, next) => actions.loginUser(next), user);
}

/**
 * Presses something that needs a login after the service has ended it. An earlier request may notice
 * that first. Then the login dialog is open already, and covers what was to be pressed.
 */
export async function pressForLogin(page: Page, press: Locator): Promise<void> {
  await press.click({ timeout: 5000 }).catch(() => {});
  await page.getByLabel('手机号').waitFor();
}
