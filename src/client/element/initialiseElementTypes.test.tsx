import { expect, it } from 'vitest';
import { getContainerComponent } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { initialiseElementTypes } from './initialiseElementTypes.ts';

it('gives every type its views, except the placeholders', () => {
  initialiseElementTypes();
  expect(Object.values(ElementType).filter((type) => !getContainerComponent(type))).toEqual(['SKELETON', 'UNKNOWN']);
});
