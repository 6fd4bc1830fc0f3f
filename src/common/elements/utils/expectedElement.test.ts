import { expect, it } from 'vitest';
import type { ElementContent } from '../elementModel.ts';
import { getWork } from './expectedElement.ts';

it.each([
  { tableContent: { data: [[null]] } },
  { tableContent: { data: 5 } },
  { drawing: { width: 9, height: 9, svg: '<svg/>', paths: [null] } },
  { file: { url: {} } },
  { reactions: 'heart' },
])('finds the other work in an element with damaged contents: %j', (damaged) => {
  const content = { ...damaged, url: 'https://oak.example' } as ElementContent;
  expect(getWork({ elementType: 'TABLE', content })).toEqual(['https://oak.example']);
});
