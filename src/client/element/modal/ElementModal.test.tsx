import { act, fireEvent, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { expect, it, vi } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { registerDocument } from '#common/documents/index.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { plainViews } from '#common/elements/testing/plainViews.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { socketConnect, socketInterruption } from '../../utils/socket/socketActions.ts';
import { getSelectedElementIds } from '../selection/selectedElementsSelector.ts';
import { deselectElements, selectElements } from '../selection/selectionActions.ts';
import { ElementModal } from './ElementModal.tsx';
import { getCurrentModalElementId } from './elementModalCommonSelector.ts';
import type { ElementModalViewProps } from './elementModalDisplayComponentUtils.ts';
import { elementModalSelector } from './elementModalSelector.ts';
import { HeldElementNotice } from './HeldElementNotice.tsx';

vi.mock('../../utils/services/http/http.ts', () => ({ http: () => new Promise(() => {}) }));

it("shows a clone in the view of its original's type, which may act before the modal closes", () => {
  const steps: string[] = [];
  function DocumentView({ elementId, closeCallbackRef }: ElementModalViewProps) {
    useEffect(() => {
      if (closeCallbackRef) closeCallbackRef.current = () => steps.push('save');
    });
    return <p>{elementId}</p>;
  }
  registerDocument({ ...plainViews, modalComponent: DocumentView });

  const { store, unmount } = renderWithStores(
    <ElementModal params={{ elementId: 'clone' }} close={() => steps.push('close')} />,
    loadTestElements(
      { id: 'text', elementType: 'DOCUMENT' },
      { id: 'clone', elementType: 'CLONE', content: { linkTo: 'text' } },
    ),
  );
  expect(document.querySelector('.align-top .ElementModal.document')?.textContent).toBe('clone');
  expect(getCurrentModalElementId(store.getState())).toBe('clone');

  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape', keyCode: 27 });
  expect(steps).toEqual(['save', 'close']);
  unmount();
  expect(getCurrentModalElementId(store.getState())).toBeNull();
});

it('lets go of an element when the address leads on to the next', () => {
  const { store, rerender } = renderWithStores(
    <ElementModal params={{ elementId: 'first' }} />,
    selectElements({ ids: ['first'] }),
  );
  rerender(<ElementModal params={{ elementId: 'second' }} />);
  expect(getSelectedElementIds(store.getState()).toArray()).toEqual([]);
});

const byBob = (action: AppAction) => ({ ...action, remote: true, user: { _id: 'bob' }, timestamp: Date.now() });

it.each<[string, AppAction, AppAction]>([
  [
    'somebody else has just let go: he may have given way to this user',
    byBob(selectElements({ ids: ['note'] })),
    byBob(deselectElements({ ids: ['note'] })),
  ],
  ['was opened without a line: somebody else may be at work on it', socketInterruption(), socketConnect()],
])('waits a moment before it selects what %s', (_name, before, after) => {
  vi.useFakeTimers();
  const { store } = renderWithStores(
    <ElementModal params={{ elementId: 'note' }} />,
    loadTestElements({ id: 'own', elementType: 'BOARD' }, { id: 'note', location: onCanvas('own') }),
    currentBoardIdSet({ boardId: 'own' }),
    socketConnect(),
    appSetInitialised({ workspaceLoadIdle: true }),
    selectElements({ ids: ['behind'] }),
    before,
  );
  const getSelected = () => getSelectedElementIds(store.getState()).toArray();
  act(() => void store.dispatch(after));
  expect(getSelected()).toEqual(['behind']);
  act(() => void vi.advanceTimersByTime(3000));
  expect(getSelected()).toEqual(['note']);
  vi.useRealTimers();
});

it('draws nothing while the element is on its way', () => {
  renderWithStores(<ElementModal params={{ elementId: 'unknown' }} />);
  expect(document.querySelector('.Modal')).toBeNull();
});

it.each([
  ['own', 'read', true],
  ['read', 'own', false],
])('gives an element of the board "%s" its own rights, also over the board "%s"', (parentId, boardId, isEditable) => {
  const state = stateAfter(
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'own', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
      { id: 'read', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.READ_ONLY } },
      { id: 'note', location: onCanvas(parentId) },
    ),
    currentBoardIdSet({ boardId }),
  );
  expect(elementModalSelector(state, { elementId: 'note' }).isEditable).toBe(isEditable);
});

it('leaves an element to the person who is at work on it', () => {
  const state = stateAfter(
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'own', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
      { id: 'note', location: onCanvas('own') },
    ),
    { ...selectElements({ ids: ['note'] }), remote: true, user: { _id: 'bob' }, timestamp: Date.now() },
  );
  expect(elementModalSelector(state, { elementId: 'note' })).toMatchObject({
    isEditable: false,
    isRemotelyActive: true,
  });
});

it.each([
  ['offers an editor', PERMISSION_VALUES.FULL_ACCESS, 1],
  ['does not offer a commenter', PERMISSION_VALUES.READ_AND_FEEDBACK, 0],
])('%s to take over what somebody else is at work on', (_name, value, count) => {
  renderWithStores(
    <HeldElementNotice elementId="note" name="document" />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements({ id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: value } }, { id: 'note' }),
  );
  expect(screen.queryAllByRole('button', { name: 'Take over' })).toHaveLength(count);
});
