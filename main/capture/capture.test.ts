import { mkdtemp, readFile, readdir } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FileBoxOptions, Shell, ShellImage, ShellWindow } from '@vondrel/shell';
import { afterEach, expect, test, vi } from 'vitest';
import { captureHandlers } from './capture';

afterEach(() => vi.useRealTimers());

async function open(choose: (folder: string) => string | undefined) {
  const folder = await mkdtemp(join(tmpdir(), 'capture-'));
  const boxes: FileBoxOptions[] = [];
  const captured: unknown[] = [];
  const written: Parameters<Shell['clipboard']['write']>[0][] = [];
  const image = {
    empty: false,
    toPng: async () => Buffer.from('png'),
  } as Partial<ShellImage> as ShellImage;
  const window = {
    capture: async (rect) => {
      captured.push(rect);
      return image;
    },
  } as Partial<ShellWindow> as ShellWindow;
  const shell = {
    dialogs: {
      saveFile: async (options: FileBoxOptions) => {
        boxes.push(options);
        return choose(folder);
      },
    },
    clipboard: { write: async (content: (typeof written)[0]) => void written.push(content) },
    images: {
      fromDataUrl: async (url: string) => (url.startsWith('data:image/') ? image : { empty: true }),
    },
  } as unknown as Shell;
  const handlers = captureHandlers(shell, 'https://site.example');
  return { handlers, sender: { window }, folder, boxes, captured, written };
}

test.each([
  [
    'fractions are rounded',
    { x: 12.5, y: 7.4, width: 300.6, height: 200.2, namePrefix: '  ' },
    { x: 13, y: 7, width: 301, height: 200 },
    ['保存命盘截图', '紫微斗数_20260214093005.png'],
  ],
  [
    'a crop is moved to its place on the page before it is rounded',
    {
      x: 100.4,
      y: 200.4,
      width: 500,
      height: 500,
      namePrefix: '六爻卦盘',
      crop: { x: 10.3, y: 10, width: 50.4, height: 39.5 },
    },
    { x: 111, y: 210, width: 50, height: 40 },
    ['保存裁剪截图', '六爻卦盘_裁剪_20260214093005.png'],
  ],
])('%s', async (_what, request, rect, [title, defaultPath]) => {
  vi.useFakeTimers({ now: Date.UTC(2026, 1, 14, 9, 30, 5), toFake: ['Date'] });
  const { handlers, sender, folder, boxes, captured } = await open((dir) => join(dir, 'a.png'));
  const filePath = join(folder, 'a.png');
  expect(await handlers.save.fromPage(sender, request)).toEqual({ ok: true, filePath });
  expect(captured).toEqual([rect]);
  expect(boxes).toMatchObject([{ title, defaultPath, window: sender.window }]);
  expect(await readFile(filePath, 'utf8')).toBe('png');
});

test('nothing is written if the user closes the box or the picture is invalid', async () => {
  const { handlers, sender, folder, boxes } = await open(() => undefined);
  const picture = 'data:image/png;base64,AAAA';
  expect(await handlers.saveData.fromPage(sender, picture)).toEqual({ canceled: true });
  expect(await handlers.saveData.fromPage(sender, 'x')).toEqual({
    ok: false,
    error: '图片数据无效',
  });
  expect(await handlers.saveImage.fromPage(sender, { dataUrl: '' })).toEqual({
    ok: false,
    error: '图片数据为空',
  });
  expect(await handlers.saveData.fromPage({ window: undefined }, picture)).toEqual({
    ok: false,
    error: '窗口不可用',
  });
  expect(boxes).toHaveLength(1);
  expect(await readdir(folder)).toEqual([]);
});

test('a finished picture is saved unchanged', async () => {
  const { handlers, sender, folder } = await open((dir) => join(dir, 'a.png'));
  const bytes = Buffer.from([0xff, 0xd8, 0xff, 0x00]);
  const dataUrl = `data:image/jpeg;base64,${bytes.toString('base64')}`;
  await handlers.saveImage.fromPage(sender, { dataUrl });
  expect(await readFile(join(folder, 'a.png'))).toEqual(bytes);
});

test('a copied picture comes with its link, whose markup is escaped', async () => {
  const { handlers, written } = await open(() => undefined);
  const dataUrl = 'data:image/png;base64,AAAA';
  await handlers.copyImage({ dataUrl });
  await handlers.copyImage({ dataUrl, website: 'https://a.example/?q="><script>' });
  expect(written.map(({ text }) => text)).toEqual([
    'https://site.example',
    'https://a.example/?q="><script>',
  ]);
  expect(written[1]?.html).toContain('href="https://a.example/?q=&quot;&gt;&lt;script&gt;"');
});
