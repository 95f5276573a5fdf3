/*
 * Tests the Windows boxes with `run` mocked, so no process is started. Each test prepares the
 * launcher's output or failure, then checks the result and, in part, the arguments.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { run } from './run';
import { windowsBoxes } from './windows';

// The mock offers `run` alone, so `openOutside`, which needs `launch`, can't be tested here.
vi.mock('./run', () => ({ run: vi.fn() }));
const launcher = vi.mocked(run);
beforeEach(() => void launcher.mockReset());

/**
 * Giving a launcher name selects the launcher instead of PowerShell.
 */
const boxes = windowsBoxes('Vondrel.exe');
const answer = (output: string) => launcher.mockResolvedValue({ code: 0, output });
/**
 * Drops the leading `--box`, leaving the kind of box and its values.
 */
const askedFor = () => launcher.mock.lastCall?.[1].slice(1);

test('the launcher shows the box, and its output is the result', async () => {
  const question = { title: '提示', message: '"甲" & 乙', detail: '丙', buttons: ['覆盖', '取消'] };
  answer('0');
  expect(await boxes.message(question)).toBe(0);
  expect(askedFor()).toEqual(['message', '提示', '"甲" & 乙\n\n丙', '覆盖', '取消']);
  // -1 stands for a closed box; without `cancelId` that counts as the last button, index 1.
  answer('-1');
  expect(await boxes.message(question)).toBe(1);

  const filters = [
    { name: 'CSV 文本', extensions: ['csv'] },
    { name: '图片', extensions: ['jpg', 'png'] },
  ];
  answer('D:\\盘.csv');
  expect(await boxes.saveFile({ title: '导出', defaultPath: '盘.csv', filters })).toBe(
    'D:\\盘.csv',
  );
  expect(askedFor()).toEqual(['save', '导出', 'CSV 文本|*.csv|图片|*.jpg;*.png', '', '盘.csv']);
  answer('');
  expect(await boxes.openFile({ title: '打开' })).toBeUndefined();
});

test.each([
  ['is missing', () => launcher.mockResolvedValue(undefined)],
  ['is refused', () => launcher.mockRejectedValue(new Error('spawn EPERM'))],
  ['is ended', () => launcher.mockResolvedValue({ code: 1, output: '' })],
])(
  'if the launcher %s, choosing a file fails, and a notice goes to the log',
  async (_how, fail) => {
    fail();
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    await expect(boxes.saveFile({ title: '保存' })).rejects.toThrow('安全软件');
    // A failed file dialog reaches the caller as an error, so it isn't logged as well.
    expect(log).not.toHaveBeenCalled();
    expect(await boxes.message({ title: '更新', message: '没有安装成功' })).toBe(0);
    expect(log.mock.lastCall?.[0]).toContain('没有安装成功');
    log.mockRestore();
  },
);
