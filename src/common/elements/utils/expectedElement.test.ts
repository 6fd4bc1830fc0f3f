import { expect, it } from 'vitest';
import type { ElementContent } from '../elementModel.ts';
import { getWork } from './expectedElement.ts';

it.each([[[null]], 5])('finds the other work in an element whose table is damaged: %j', (data) => {
  const content = { tableContent: { data }, url: 'https://oak.example' } as unknown as ElementContent;
  expect(getWork({ elementType: 'TABLE', content })).toEqual(['https://oak.example']);
});
