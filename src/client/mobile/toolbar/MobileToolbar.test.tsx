import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { configureTiptapEditorStore } from '../../components/documentEditor/store/configureTiptapEditorStore.ts';
import { TiptapEditorStoreProvider } from '../../components/documentEditor/store/TiptapEditorStoreProvider.tsx';
import { registerCardViews } from '../../element/card/index.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateElementAcl } from '../../testing/elementActions.ts';
import { announceKeyboard } from '../../utils/keyboard/virtualKeyboardEvents.ts';
import { WorkspaceDndProvider } from '../../workspace/dnd/WorkspaceDndProvider.tsx';
import { onboardingSetStep } from '../../workspace/onboarding/onboardingActions.ts';
import { MobileElementContextMenuContent } from '../../workspace/toolbar/components/selectionTools/contextMenuTool/MobileElementContextMenuContent.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetContext } from '../structural/sheet/SheetContext.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import { MobileToolbar } from './MobileToolbar.tsx';

type Scene = { permission?: number; selected?: string[] };

function show(
  view = <MobileToolbar currentBoardId="board" />,
  { permission = PERMISSION_VALUES.OWNER, selected = [] }: Scene = {},
) {
  const location = onCanvas('board', 0, 0);
  const store = createBoardStore(
    { id: 'a', location },
    { id: 'b', location },
    { id: 'locked', location, content: { locked: true } },
    { id: 'inner', elementType: 'BOARD', location },
  );
  registerCardViews();
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: permission } }));
  store.dispatch(selectOnlyElements({ ids: selected }));
  render(
    <Provider store={store}>
      <TiptapEditorStoreProvider store={configureTiptapEditorStore()}>
        <WorkspaceDndProvider>{view}</WorkspaceDndProvider>
      </TiptapEditorStoreProvider>
    </Provider>,
  );
  return store;
}

const getButton = (name: string) => screen.getByRole('button', { name });
const hasClass = (name: string) => screen.getByRole('complementary').classList.contains(name);

function tap(target: Element) {
  fireEvent.pointerUp(target);
  fireEvent.click(target);
}

it('shows the utilities until the user taps elsewhere or opens one of them', async () => {
  show();
  tap(getButton('More'));
  await act(() => new Promise(requestAnimationFrame));
  expect(hasClass('mobile-utils')).toBe(true);
  tap(document.body);
  await screen.findByText('Your boards');

  tap(getButton('More'));
  tap(getButton('Search'));
  expect(hasClass('mobile-tabs')).toBe(true);
});

it('takes the end of a drag for no turning elsewhere while a tour points at the bar', async () => {
  const store = show();
  act(() => void store.dispatch(onboardingSetStep({ id: 'tip', disable: { contextMenu: true } })));
  tap(getButton('Add'));
  fireEvent.pointerUp(document.body);
  await act(() => new Promise(requestAnimationFrame));
  expect(hasClass('create-element')).toBe(true);
  tap(document.body);
  await waitFor(() => expect(hasClass('mobile-tabs')).toBe(true));
});

it.each([
  [PERMISSION_VALUES.READ_ONLY, 'Your boardsQuick notes'],
  [PERMISSION_VALUES.READ_AND_FEEDBACK, 'Comment'],
])('with permission %i the add button leads to %j', (permission, expected) => {
  show(undefined, { permission });
  tap(getButton('Add'));
  expect(screen.getByRole('complementary').textContent).toBe(expected);
});

it('leads whoever may only read into a selected board', () => {
  show(undefined, { permission: PERMISSION_VALUES.READ_ONLY, selected: ['inner'] });
  expect(screen.getByRole('complementary').textContent).toBe('OpenDone');
});

it('goes from the tools of a selection back to the tabs on "Done", also when it came from the creation tools', () => {
  const store = show();
  tap(getButton('Add'));
  act(() => void store.dispatch(selectOnlyElements({ ids: ['a'] })));
  tap(getButton('Done'));
  expect(store.selectedIds()).toEqual([]);
  expect(hasClass('mobile-tabs')).toBe(true);
});

it('rides on the keyboard, and stays down when that is gone before it has risen', async () => {
  show();
  act(() => announceKeyboard(300));
  await waitFor(() => expect(hasClass('reveal-keyboard')).toBe(true));

  for (const height of [0, 300, 0]) act(() => announceKeyboard(height));
  await act(() => new Promise(requestAnimationFrame));
  expect(screen.getByRole('complementary').className).not.toContain('keyboard');
});

const Menu = () => (
  <SheetContext value={useSheet(SheetType.ContextMenuTool)}>
    <MobileElementContextMenuContent />
  </SheetContext>
);

it.each([
  [['a', 'b'], 'Cut, Copy, Duplicate, Group into Column, Lock position, Bring to front, Send to back, Move to trash'],
  [['locked'], 'Copy, Duplicate, Unlock position'],
])('the menu of %j holds %s', (selected, expected) => {
  show(<Menu />, { selected });
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(expected.split(', '));
});
