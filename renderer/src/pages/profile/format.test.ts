import { expect, test } from 'vitest';
import { formatDateTime, formatNum, formatShortTime, maskAccount, maskName } from './format';

test.each([
  [maskAccount, '13812345678', '138****5678'],
  [maskAccount, 'ab@mail.example', 'ab@mail.example'],
  [maskAccount, 'abc@mail.example', 'ab***@mail.example'],
  [maskAccount, '123456', '123456'],
  [maskName, '张三', '张*'],
  [maskName, '欧阳三', '欧*三'],
  [maskName, '张', '张'],
  [formatDateTime, '2026-05-01T08:30:20', '2026-05-01 08:30'],
  [formatDateTime, '', ''],
  [formatShortTime, '2026-05-01T08:30:20', '05-01 08:30'],
  [formatShortTime, '昨天', ''],
])('%o gives for %s %s', (format, text, expected) => {
  expect(format(text)).toBe(expected);
});

test('numbers have thousands and at most three decimals', () => {
  expect([formatNum(), formatNum(1234567.89123), formatNum(-250)]).toEqual([
    '0',
    '1,234,567.891',
    '-250',
  ]);
});
