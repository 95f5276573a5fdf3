/*
 * Checks the search for births from entered conditions and the restoring of remembered ones.
 * `infer` lays a change over `BIRTH`, and `BIRTH` over the defaults from `opened`, so a row states
 * only what differs.
 */
import { expect, test } from 'vitest';
import { describeCandidate, inferBirths } from './fanTuiCandidates';
import type { Settings } from '../../settings/types';
import { type FanTuiConditions, offeredSihua, openConditions } from './fanTuiConditions';

/**
 * These conditions fit together: the four stars are the 四化 of 甲, and 红鸾 in 卯 belongs to a 子 year,
 * which gives 甲子, 1984. With 红鸾 in 寅 the year would be a 丑 year, which 甲 never meets.
 */
const BIRTH: Partial<FanTuiConditions> = {
  lu: '廉贞',
  quan: '破军',
  ke: '武曲',
  ji: '太阳',
  ziwei: '午',
  zuofu: '辰',
  wenqu: '辰',
  hongluan: '卯',
  santai: '未',
  mingGan: '丙',
  mingZhi: '寅',
};

const opened = (stored?: string) => {
  const settings = { 'mingpan.fantui.cache': stored };
  return openConditions(settings, offeredSihua(settings));
};

/** The listed candidates, or the error message. */
const infer = (change: Partial<FanTuiConditions>, settings: Settings = {}) => {
  const result = inferBirths({ ...opened(), ...BIRTH, ...change }, settings);
  return result.ok ? result.candidates.map(describeCandidate) : result.error;
};

test.each<[Partial<FanTuiConditions>, string | string[]]>([
  [{}, ['农历 1984年1月16日 子时（0 时）']],
  [{ wenqu: '卯' }, ['农历 1984年1月16日 亥时（21 时）']],
  [{ hongluan: '寅' }, ['农历 （未匹配到年份）1月16日 子时（0 时）']],
  [{ hongluan: '' }, '红鸾与年支至少填写一个'],
  [{ ziwei: '', quan: '', mingGan: '' }, '还需填写：化权、紫微、命宫天干'],
  [{ quan: '天机' }, '没有哪个年干同时有这四化，请核对生年四化'],
])('%o', (change, expected) => {
  expect(infer(change)).toEqual(expected);
});

test('the year follows the 四化 table of the user, whatever the engine had before', () => {
  // `BIRTH` still asks for a 子 year, so the stem 庚 leads to 庚子, 2020.
  const geng = { lu: '太阳', quan: '武曲', ke: '天府', ji: '天同' };
  expect(infer(geng, { 'mingpan.sihuaStar.geng': 'YWFT' })).toEqual([
    '农历 2020年1月16日 子时（0 时）',
  ]);
});

test('remembered conditions that cannot be read are replaced by the defaults', () => {
  const first = opened();
  expect(opened('{"ziwei":"子"')).toEqual(first);
  expect(opened('null')).toEqual(first);
  // Fields are judged one by one: `zuofu` and `timeRange` have the wrong type, and `lu` is never
  // restored.
  const partly = '{"ziwei":"子","zuofu":3,"gender":"女","timeRange":"2","lu":"廉贞"}';
  expect(opened(partly)).toEqual({ ...first, ziwei: '子', gender: '女' });
});
