import type { Page } from 'playwright-core';

export interface Point {
  x: number;
  y: number;
}

async function hold(page: Page, from: Point, way: Point[]) {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  for (const { x, y } of way) await page.mouse.move(x, y, { steps: 4 });
}

/** Presses the mouse at the first point, moves it to each other one and releases it at the last. */
export async function drag(page: Page, from: Point, ...way: Point[]): Promise<void> {
  await hold(page, from, way);
  await page.mouse.up();
}

/** Drags the only tab of a floating window into the main window, which closes the floating one. */
export async function dragTabBack(float: Page, main: Page, to: Point): Promise<void> {
  const origin = (page: Page) => page.evaluate(() => ({ x: screenX, y: screenY }));
  const [mainAt, floatAt] = [await origin(main), await origin(float)];
  // The floating window sent the same request when it opened. That one is answered first, so now
  // the window knows where the tabs of the main window are.
  await float.evaluate(() => desk.window.getMainTabRect());
  const { x, y } = (await float.getByRole('tab').first().boundingBox())!;
  await hold(float, { x: x + 20, y: y + 10 }, [
    { x: to.x + mainAt.x - floatAt.x, y: to.y + mainAt.y - floatAt.y },
  ]);
  const closed = float.waitForEvent('close');
  // The window may close before the browser confirms the mouse event.
  await float.mouse.up().catch(() => {});
  await closed;
}
