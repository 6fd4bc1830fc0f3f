import { render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { updateElementAcl } from '#client/testing/elementActions.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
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

it('names what was changed in vain, but for the texts that it offers', () => {
  const lostTexts = [convertSimpleStringToTiptapContent('Milk')];
  const { container } = render(<RefusedEdits lostTexts={lostTexts} lostEdits={['"Milk"', 'Line']} />);
  expect(container.textContent).toBe('Your changes to Line could not be saved.');
});
