/*
 * Checks the message for a main page that fails to load, with no `giveUp` passed, so that the
 * error box is used.
 */
import { expect, test, vi } from 'vitest';
import { fakeWindows } from './fakeWindows';
import { createWindow } from './mainWindow';

test('a main page that cannot be loaded is reported once', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { shell, all } = fakeWindows();
  const showErrorBox = vi.fn(async () => {});
  createWindow({ ...shell, dialogs: { ...shell.dialogs, showErrorBox } });
  const url = 'https://app.example/index.html';
  const failure = { code: -6, description: 'ERR_FILE_NOT_FOUND', url };
  all[0]?.reportLoadFailure(failure);
  // The first report has ended the watching, so this one finds no listener.
  all[0]?.reportLoadFailure(failure);
  expect(showErrorBox.mock.calls).toEqual([
    [
      'Vondrel · 界面加载失败',
      `界面资源加载失败（-6 ERR_FILE_NOT_FOUND）。\n\n${url}\n\n请重新启动应用；若仍失败，请重新安装或联系支持。`,
    ],
  ]);
});
