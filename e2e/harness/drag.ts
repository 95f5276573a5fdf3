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

/** Presses at the first point, goes along the others and lets go at the last. */
export async function drag(page: Page, from: Point, ...way: Point[]): Promise<void> {
  await hold(page, from, way);
  await page.mouse.up();
}

/** Drags the only tab of a floating window to a point of another window, which closes the first. */
export async function dragTabBack(float: Page, main: Page, to: Point): Promise<void> {
  const origin = (page: Page) => page.evaluate(() => ({ x: screenX, y: screenY }));
  const [mainAt, floatAt] = [await origin(main), await origin(float)];
  // The window has asked the same when it opened: with this answer it knows the other one's tabs.
  await float.evaluate(() => desk.window.getMainTabRect());
  const { x, y } = (await float.getByRole('tab').first().boundingBox())!;
  await hold(float, { x: x + 20, y: y + 10 }, [
    { x: to.x + mainAt.x - floatAt.x, y: to.y + mainAt.y - floatAt.y },
  ]);
  const closed = float.waitForEvent('close');
  // The window may be gone before the browser has answered for it.
  await float.mouse.up().catch(() => {});
  await closed;
}
