import { expect, test } from 'vitest';
import { packText } from './packText';

test('entries are joined to one text of limited length', () => {
  const entries = [
    { section: '紫微', title: '别名', originalText: '紫微，帝座也。', vernacularText: '主尊贵。' },
    { section: '', title: '天机', originalText: null },
    {},
  ];
  expect(packText(entries)).toBe('【紫微】\n紫微，帝座也。\n主尊贵。\n\n【天机】\n\n【词条】');
  expect(packText([{ originalText: '字'.repeat(70_000) }])).toHaveLength(60_000);
});
