/*
 * Compares the default rules with a copy that differs in one setting, at one fixed time, and
 * expects `isSameBoard` to tell settings that change the marks from those that don't.
 */
import { materializeQimenConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { isSameBoard } from './sameBoard';

const usual = materializeQimenConfig({});

test.each<[rule: string, settings: Record<string, string>, changesBoard: boolean]>([
  ['飞盘', { 'qimen.defaultDish': 'FEIPAN' }, true],
  ['换局', { 'qimen.juMethod': 'HUANJU' }, true],
  ['寄宫', { 'qimen.zhuanpan.centerGong': 'gen8' }, true],
  ['暗干', { 'qimen.anGanMethod': 'GONG_FROM8' }, true],
  ['八神', { 'qimen.zhuanpan.godStyle': 'baihu_xuanwu' }, true],
  ['马星', { 'qimen.maStars': 'yi' }, true],
  ['空亡', { 'qimen.kongWang': 'year' }, true],
  ['旺衰', { 'qimen.wangShuai': '{"preset":"month_wuxing"}' }, true],
  ['晚子时', { 'qimen.zishi': 'currentDay' }, false],
  ['顺飞', { 'qimen.feipan.shenForward': '1' }, false],
  ['中门', { 'qimen.feipan.centerMenIn': '0' }, false],
  ['暗支', { 'qimen.showAnZhi': '1' }, false],
])('another rule for %s', (_rule, settings, changesBoard) => {
  const other = materializeQimenConfig(settings);
  // Equal configs make `isSameBoard` return true before any board is built, so a mistyped key
  // would let the rows with `false` pass untested.
  expect(other).not.toEqual(usual);
  expect(isSameBoard('2026-02-10 16:40', usual, other)).toBe(!changesBoard);
});
