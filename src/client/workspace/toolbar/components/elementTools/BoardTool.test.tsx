import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { WorkspaceDndProvider } from '#client/workspace/dnd/WorkspaceDndProvider.tsx';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { CREATION_TOOLS } from '../../config/toolDefinitions/toolbarCreationToolConfig.ts';
import { BoardTool } from './BoardTool.tsx';

it.each([
  [[], 'Board', 'New Board'],
  [['favouritesSidebarPrototype'], 'Folder', 'New Folder'],
])('with the features %j the keyboard makes a %s', (experiments, name, title) => {
  initialiseElementTypes();
  const { store } = renderWithStores(
    <WorkspaceDndProvider>
      <BoardTool item={{ ...CREATION_TOOLS.ELEMENT_BOARD, uid: 'tool' }} currentBoardId="home" />
    </WorkspaceDndProvider>,
    setCurrentUser({ _id: 'ada', clientId: '00000a', experiments }),
    loadTestElements({ id: 'home', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } }),
    currentBoardIdSet({ boardId: 'home' }),
  );

  fireEvent.keyDown(screen.getByRole('button', { name }), { key: 'Enter' });
  const created = getElements(store.getState()).find((element) => element.get('id') !== 'home');
  expect(created?.toJS()).toMatchObject({ elementType: 'BOARD', content: { title } });
});
