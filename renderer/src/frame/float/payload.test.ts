/*
 * Checks how openPayload sorts loosely shaped payloads into bodies, fills in the tab of the
 * session and answers with an error when no usable tab is found. The fixtures hold plain data, so
 * no window or app state is needed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openPayload } from './payload';

const person = { name: '张三', year: 1984, hour: 23 };
const qimenTab = { id: 'q1', name: '奇门', askTime: '2024-03-01 10:00', config: {} };
const chart = { benGua: { name: '水雷屯' }, yaoList: [] };
const liuyaoTab = { id: 'ly1', name: '六爻', askTime: '2024-03-01 10:00', chart };

// openPayload warns on the console when it rejects the tabs of a question group; the mock keeps
// such a warning out of the test output.
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

test.each([
  ['a chart tab', { tab: { id: 't', person }, panType: 'feixing' }, 'chart'],
  ['a study case', { type: 'study', chart: { person }, uid: 'p1' }, 'study'],
  ['an unmarked qimen tab', { tab: qimenTab }, 'qimen'],
  ['six-line tabs', { group: 'liuyao', liuyaoTabs: [liuyaoTab], qimenTabs: [qimenTab] }, 'liuyao'],
])('%s opens as %s', (_what, payload, body) => {
  expect(openPayload(payload)).toMatchObject({ body });
});

test('a torn-off chart tab keeps its id and gets the style that was shown', () => {
  expect(openPayload({ tab: { id: 't', name: 'x', person }, panType: 'feixing' })).toMatchObject({
    session: {
      page: 'chart',
      activeTabId: 't',
      tabs: [{ id: 't', name: 'x', panType: 'feixing' }],
    },
  });
  // With no `tab`, the tab is built from the person: `uid` also becomes the id, and `origHour` is
  // copied from `hour`, here 23.
  expect(openPayload({ type: 'study', person, title: '案例', uid: 'p1' })).toMatchObject({
    session: { tabs: [{ id: 'p1', uid: 'p1', name: '案例', shushu: 'ziwei', origHour: 23 }] },
  });
  expect(openPayload({ type: 'study', person, system: 'bazi' })).toMatchObject({
    session: { tabs: [{ shushu: 'char8' }] },
  });
});

// In the last row the explicit group beats the shape of the tab, so the error is about liuyao
// although the tab looks like qimen.
test.each([
  [{}, 'payload 缺少命盘数据'],
  [null, 'payload 缺少命盘数据'],
  [{ group: 'qimen', tab: { ...qimenTab, askTime: 'x' } }, 'payload 缺少奇门页签数据'],
  [{ group: 'liuyao', tab: qimenTab }, 'payload 缺少六爻页签数据'],
])('%j cannot be shown', (payload, error) => {
  expect(openPayload(payload)).toEqual({ error });
});
