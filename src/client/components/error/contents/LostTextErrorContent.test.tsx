import { render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { updateElementAcl } from '#client/testing/elementActions.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getParentId, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { keepLostTexts } from '../lostTextActions.ts';
import { LostTextErrorContent } from './LostTextErrorContent.tsx';
import { RefusedEdits } from './RefusedEdits.tsx';

it.each([
  ['Keep as a new note', PERMISSION_VALUES.OWNER, false],
  ['Keep on your home board', PERMISSION_VALUES.OWNER, true],
  ['Keep on your home board', PERMISSION_VALUES.READ_AND_FEEDBACK, false],
])('says %j with permission %i, on a full board: %s', (name, permission, isBoardFull) => {
  const store = createBoardStore();
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: permission } }));
  render(
    <Provider store={store}>
      <LostTextErrorContent lostTexts={[convertSimpleStringToTiptapContent('Milk')]} isBoardFull={isBoardFull} />
    </Provider>,
  );
  expect(screen.getAllByRole('button')[0]?.textContent).toBe(name);
});

it('keeps the text at home when the board has been closed around the column in which its author was working', () => {
  const store = createBoardStore(
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board') },
    { id: 'note', location: inList('column') },
    { id: 'home', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
  );
  store.dispatch(setCurrentUser({ _id: 'ada', clientId: '00000a', rootBoardId: 'home' }));
  store.dispatch(selectOnlyElements({ ids: ['note'] }));
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_ONLY } }));
  store.dispatch(keepLostTexts([convertSimpleStringToTiptapContent('Milk')]));
  const kept = [...getElements(store.getState()).values()].filter((element) => getTextContent(element));
  expect(kept.map(getParentId)).toEqual(['home']);
});

it('names what was changed in vain, but for the texts that it offers', () => {
  const lostTexts = [convertSimpleStringToTiptapContent('Milk')];
  const { container } = render(<RefusedEdits lostTexts={lostTexts} lostEdits={['"Milk"', 'Line']} />);
  expect(container.textContent).toBe('Your changes to Line could not be saved.');
});
