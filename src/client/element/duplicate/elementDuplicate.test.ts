import { expect, it } from 'vitest';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { convertToClone } from '../actions/elementCopyActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { individualDuplication } from './elementDuplicateActions.ts';
import { getDuplicateOriginalIdSelector } from './elementDuplicateSelector.ts';

const edit = updateElement({ id: 'copy', changes: { title: 'Changed' } });
const trash = (id: string) => ({
  type: ELEMENT_MOVE_MULTI,
  moves: [{ id, location: buildTrashLocation({ currentBoardId: 'board', addedDate: 1 }) }],
});

it.each([
  ['it is resized', updateElement({ id: 'copy', changes: { width: 20 } }), 'source'],
  ['it is edited', edit, undefined],
  ['somebody else edits it', { ...edit, remote: true }, 'source'],
  ['it is trashed', trash('copy'), 'source'],
  ['its source is trashed', trash('source'), undefined],
  ['it becomes a clone', convertToClone({ id: 'copy', originalElementId: 'source' }), undefined],
  ['its source becomes a clone', convertToClone({ id: 'source', originalElementId: 'original' }), 'original'],
])("a copy's source after %s", (_case, action, sourceId) => {
  const state = stateAfter(individualDuplication({ duplicateElementId: 'copy', originalElementId: 'source' }), action);
  expect(getDuplicateOriginalIdSelector(state, { elementId: 'copy' })).toBe(sourceId);
});
