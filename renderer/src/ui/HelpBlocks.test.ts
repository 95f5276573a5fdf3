/*
 * Checks how help texts are split into plain strings and marked elements, each element written as
 * its tag and text.
 */
import { isValidElement } from 'react';
import { expect, test } from 'vitest';
import { renderInline } from './HelpBlocks';

const drawn = (text: string) =>
  renderInline(text).map((node) =>
    isValidElement<{ children: string }>(node)
      ? `<${String(node.type)}>${node.props.children}`
      : node,
  );

// Marks that are empty, unclosed or contain a star stay in the text.
test.each([
  ['先看**命宫**，再用 `star` 试', ['先看', '<b>命宫', '，再用 ', '<code>star', ' 试']],
  ['**甲**乙', ['<b>甲', '乙']],
  ['', []],
  ['**a*b**', ['**a*b**']],
  ['****', ['****']],
  ['甲**乙`丙', ['甲**乙`丙']],
])('%s is rendered with its marks', (text, nodes) => {
  expect(drawn(text)).toEqual(nodes);
});
