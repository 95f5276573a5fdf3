/*
 * Checks how tabs and drafts become the inputs for the store, above all which fields are written,
 * trimmed or left out. The charts come from the real chart builders with a fixed time, so the
 * expected hexagrams and ju numbers depend on those packages too.
 */
import { buildLiuYaoChart, type LiuYaoChart } from '@vondrel/liuyao';
import { buildChartForSource, materializeQimenConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { buildLiuYaoCaseInput, buildQimenCaseInput } from './caseInput';

const askTime = '2026-05-01 10:20';
/**
 * Has no `savedUid`, so it stands for a new case unless a test adds one.
 */
const tab = { id: 't', name: '页签', askTime, question: '开店', category: '财运' };

test('a six-line case stores its coins and keeps them when it is saved again', () => {
  // From the bottom up; 9 and 6 are the moving lines.
  const yao = [9, 8, 7, 8, 6, 7];
  const thrown = buildLiuYaoChart({ askTime, method: 'ONLINE', yao, backs: [3, 2, 1, 2, 0, 1] });
  // Made by a build before 1.0.0, in which two backs gave 少阳 and charts did not store the coins.
  const older = buildLiuYaoChart({ askTime, method: 'ONLINE', yao });
  const detailOf = (chart: LiuYaoChart, savedUid?: string) =>
    buildLiuYaoCaseInput({ ...tab, chart, savedUid }, { title: '' }).yaoDetail;
  expect(detailOf(thrown)).toBe('3背0字,2背1字,1背2字,2背1字,0背3字,1背2字');
  // Derived from the line values alone: 8 becomes one back and 7 two backs, the reverse of the
  // thrown coins above. The moving lines give three and none in both.
  expect(detailOf(older)).toBe('3背0字,1背2字,2背1字,1背2字,0背3字,2背1字');
  // A missing field is not changed in the store.
  expect(detailOf(older, 'ly_1')).toBeUndefined();
});

test('a six-line case has its lines, and the chart its category', () => {
  const chart = buildLiuYaoChart({ askTime, method: 'ONLINE', yao: [9, 8, 7, 8, 6, 7] });
  // The leading blank shows that the title is trimmed before it is cut. In the other order, the
  // blank would use up one of the 40 places and only 39 characters would remain.
  const input = buildLiuYaoCaseInput(
    { ...tab, chart, savedUid: 'ly_1' },
    { title: ` ${'问'.repeat(50)}`, category: ' 事业 ' },
  );
  expect(input).toMatchObject({
    uid: 'ly_1',
    title: '问'.repeat(40),
    category: '事业',
    yaoRaw: '9,8,7,8,6,7',
    benGua: '山火贲',
    bianGua: '风山渐',
  });
  expect(JSON.parse(input.chartJson!)).toMatchObject({ category: '事业' });
  // Without a change here, 验卦 from another tab must stay.
  expect(input).not.toHaveProperty('feedback');
});

test('a case cast by numbers stores the numbers and no coins', () => {
  const chart = buildLiuYaoChart({ askTime, method: 'NUMBER_2', numbers: [12, 7] });
  // The tab has no stored feedback, which counts as empty, so 应 is a change and is written.
  const input = buildLiuYaoCaseInput({ ...tab, chart, feedback: '应' }, { title: '测1' });
  // The coins are an empty string here and not a missing field, because the case is new.
  expect(input).toMatchObject({ numberRaw: '12,7', yaoDetail: '', feedback: '应' });
  expect(input).not.toHaveProperty('uid');
});

test('a qimen case stores its rules and leaves out fields that were not entered', () => {
  const config = materializeQimenConfig({});
  const source = { ...tab, baseAskTime: askTime, plateKind: 'zhuanpan' as const, config };
  const input = buildQimenCaseInput(source, buildChartForSource(source)!, { title: '签约 ' });
  expect(input).toMatchObject({ title: '签约', askTime, dun: 'yang', juNumber: 8, yuan: '下元' });
  expect(JSON.parse(input.chartJson!)).toMatchObject({ configSnapshot: config });
  // The tab does have a question and a category, but the builder takes these from the draft alone.
  const { question, description, category } = input;
  expect([question, description, category]).toEqual([undefined, undefined, undefined]);
});
