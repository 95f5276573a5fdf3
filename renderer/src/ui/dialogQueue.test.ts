/*
 * Checks in which order queued dialogs are shown and answered. `head` gives the dialog to show
 * now, `settle` answers it and lets the next one move up, and each caller gets its answer through
 * a promise.
 */
import { expect, test } from 'vitest';
import { createDialogQueue } from './dialogQueue';

test('questions are shown one after another, and each gets its own answer', async () => {
  const queue = createDialogQueue();
  const answers = [queue.alert('存好了'), queue.confirm('删除？'), queue.prompt('标题', '旧')];
  expect(queue.head()).toMatchObject({ kind: 'alert', message: '存好了' });
  queue.settle();
  expect(queue.head()).toMatchObject({ kind: 'confirm' });
  queue.settle(true);
  expect(queue.head()).toMatchObject({ kind: 'prompt', defaultValue: '旧' });
  queue.settle('');
  expect(queue.head()).toBeUndefined();
  // With nothing waiting, this must not disturb the answers already given.
  queue.settle();
  expect(await Promise.all(answers)).toEqual([undefined, true, '']);
});

test('an alert that is already waiting is not shown twice, but a question is', async () => {
  const queue = createDialogQueue();
  const first = queue.alert('失败', '保存');
  // Has to resolve while the first alert is still waiting, or the test would hang here before
  // reaching `settle`.
  await queue.alert('失败');
  void queue.confirm('失败');
  void queue.confirm('失败');
  queue.settle();
  await first;
  queue.settle(false);
  expect(queue.head()).toMatchObject({ kind: 'confirm' });
});

test('a question that may not open yet is not answered, and the next one waits again', async () => {
  let open = () => {};
  // Keeps `show` instead of calling it, so the test decides when a question opens.
  const queue = createDialogQueue((show) => (open = show));
  const answers = [queue.confirm('同步？'), queue.prompt('标题')];
  // Comes before `open`, so this `true` must not become the first answer.
  queue.settle(true);
  expect(queue.head()).toBeUndefined();
  open();
  expect(queue.head()).toMatchObject({ kind: 'confirm' });
  queue.settle(false);
  expect(queue.head()).toBeUndefined();
  open();
  queue.settle('盘');
  expect(await Promise.all(answers)).toEqual([false, '盘']);
});
