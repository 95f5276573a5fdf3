import { expect, test } from 'vitest';
import { SKINS } from '../../renderer/src/settings/appearance/skin';
import { page, startForFile } from '../harness/forFile';

startForFile();

const SURFACES = ['--bg-page', '--bg-white', '--bg-hover'];
const PALACES = ['--palace-bg', '--palace-ming'];

const HUES = 'jin mu shui huo tu lu quan ke ji hai sanhe'.split(' ').map((hue) => `--${hue}-text`);

/** The background of selected items: a tint over the page or over a card. */
const PICKED = ['--bg-page --brand-light', '--bg-white --brand-light'];

/**
 * Text colours, their backgrounds, and the contrast that they need at least to be read for hours.
 * If a background has several layers, the lowest comes first.
 */
const READABLE: [texts: string[], on: string[], least: number][] = [
  [['--text-1', '--ink'], SURFACES, 7],
  [['--text-2', '--text-3'], SURFACES, 4.5],
  [['--brand-dark', '--danger', '--warning', '--success'], ['--bg-page', '--bg-white'], 4.5],
  [['--on-brand'], ['--brand-fill'], 4.5],
  // The focus ring.
  [['--brand-fill'], [...SURFACES, '--bg-side', ...PICKED], 3],
  [['--brand-dark'], [...PICKED, '--bg-chosen'], 4.5],
  [['--text-2'], PICKED, 4.5],
  [['--star-1', '--star-2', '--star-xiong', '--star-rest'], PALACES, 4.5],
  [['--star-sanhe-1', '--star-sanhe-2', '--star-sanhe-xiong', '--star-sanhe-rest'], PALACES, 4.5],
  [['--now', '--shen', ...[0, 1, 2, 3, 4, 5].map((layer) => `--layer-${layer}`)], PALACES, 4],
  // The colours of `.hue-text`, on boards and on marked palaces.
  [HUES, ['--bg-white'], 4.5],
  [HUES, PALACES, 4],
  // White texts on coloured cells.
  [['#fff'], [...[0, 1, 2, 3, 4, 5].map((layer) => `--layer-cell-${layer}`), '--laiyin'], 4],
  [['#fff'], ['lu', 'quan', 'ke', 'ji'].map((hua) => `--sihua-ground --sihua-cell-${hua}`), 4],
];

test.each(SKINS.flatMap((skin) => ['', '1'].map((soft) => ({ ...skin, soft }))))(
  'the texts of $name ($id, soft "$soft") are readable',
  async ({ id: skin, tone, soft }) => {
    const found = await page.evaluate(
      ([look, pairs]) => {
        Object.assign(document.documentElement.dataset, look);
        const probe = document.body.appendChild(document.createElement('i'));
        const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
        const luminance = (roles: string) => {
          for (const role of roles.split(' ')) {
            probe.style.color = role.startsWith('#') ? role : `var(${role})`;
            canvas.fillStyle = getComputedStyle(probe).color;
            canvas.fillRect(0, 0, 1, 1);
          }
          const [r = 0, g = 0, b = 0] = [...canvas.getImageData(0, 0, 1, 1).data].map((value) =>
            value <= 10 ? value / 3294 : ((value / 255 + 0.055) / 1.055) ** 2.4,
          );
          return 0.2126 * r + 0.7152 * g + 0.0722 * b;
        };
        const faint = pairs.flatMap(([texts, grounds, least]) =>
          texts.flatMap((text) =>
            grounds.flatMap((ground) => {
              const pair = [luminance(text), luminance(ground)];
              const contrast = (Math.max(...pair) + 0.05) / (Math.min(...pair) + 0.05);
              return contrast < least ? [`${text} on ${ground}: ${contrast.toFixed(2)}`] : [];
            }),
          ),
        );
        probe.remove();
        return faint;
      },
      [{ skin, tone, soft }, READABLE] as const,
    );
    expect(found).toEqual([]);
  },
);

test('buttons are as high in a dialog of a compact toolbar as in any other dialog', async () => {
  const heights = await page.evaluate(() => {
    document.body.insertAdjacentHTML(
      'beforeend',
      `<div class="bar compact"><i class="btn"></i><dialog open><i class="btn"></i></dialog></div>
       <dialog open><i class="btn"></i></dialog>`,
    );
    return [...document.querySelectorAll('i.btn')].map((button) => button.clientHeight);
  });
  const [inBar = 0, fromBar, elsewhere] = heights;
  expect(fromBar).toBe(elsewhere);
  expect(fromBar).toBeGreaterThan(inBar);
});
