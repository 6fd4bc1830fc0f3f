import { fromJS } from 'immutable';
import { expect, it } from 'vitest';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { shouldUseTiptapEditor } from './conversionGate.ts';

const ON = { experiments: ['tiptapConversion'] };
const BLOCKS = { blocks: [], entityMap: {} };

it.each([
  ['block content with the switch on', ON, {}, BLOCKS, true],
  ['a user for whom it is off', { ...ON, flags: { tiptapConversion: false } }, {}, BLOCKS, false],
  ['an empty text where it is off for all', { experiments: [] }, {}, null, false],
  ['node content, whatever the switch', { experiments: [] }, {}, toTiptapContent('a'), true],
  ['a postponed element', ON, { conversionPostponed: true }, BLOCKS, false],
  ['block content that cannot be converted', ON, {}, { blocks: [null], entityMap: {} }, false],
  ['a guest', {}, {}, BLOCKS, true],
])('%s', (_name, currentUser, content, stored, expected) => {
  const state = fromJS({ app: { currentUser, currentlyEditing: { id: 'note' } }, elements: { note: { content } } });
  expect(shouldUseTiptapEditor(state as unknown as RootState, stored)).toBe(expected);
});
