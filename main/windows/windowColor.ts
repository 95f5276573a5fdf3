import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ShellWindow } from '@vondrel/shell';

/** Reads the colour behind the page, which may be mixed from others, as three numbers. */
const COLOR_OF_PAGE = `(() => {
  const canvas = new OffscreenCanvas(1, 1).getContext('2d');
  canvas.fillStyle = getComputedStyle(document.body).backgroundColor;
  canvas.fillRect(0, 0, 1, 1);
  return [...canvas.getImageData(0, 0, 1, 1).data.slice(0, 3)];
})()`;

let file = '';
let color = '#f5f6fa';

/** What a new window shows until its page is drawn: the background of the skin in use. */
export const windowColor = () => color;

/**
 * Reads it from the last time. It has a file of its own, because the first window opens before the
 * archive with the settings.
 */
export function readWindowColor(userData: string): string {
  file = join(userData, 'window-color');
  try {
    const noted = readFileSync(file, 'utf8');
    if (/^#[\da-f]{6}$/.test(noted)) color = noted;
  } catch {
    // This is the first start.
  }
  return color;
}

/** Called when a page has put on its skin. */
export async function noteWindowColor(window: ShellWindow): Promise<void> {
  try {
    const parts = await window.evaluate<number[]>(COLOR_OF_PAGE);
    const now = `#${parts.map((part) => part.toString(16).padStart(2, '0')).join('')}`;
    if (now === color) return;
    color = now;
    writeFileSync(file, color);
  } catch (error) {
    console.warn('[main] 窗口底色未能记下', error);
  }
}
