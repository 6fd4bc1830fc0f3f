import { act, fireEvent, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { lazy, useReducer } from 'react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { PopupPanel } from '../popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../popupPanel/PopupToolButton.tsx';
import { Modal } from './Modal.tsx';
import { modalOpened } from './modalActions.ts';
import { activeModalIdSelector } from './modalSelector.ts';
import { WorkspaceModalManager, type WorkspaceModalProps } from './WorkspaceModalManager.tsx';

const Dialog = ({ close }: WorkspaceModalProps) => (
  <Modal close={close}>
    <h2>Title</h2>
    <PopupToolButton popupId="rights" text="Rights" />
    <PopupPanel popupId="rights">Choices</PopupPanel>
  </Modal>
);

async function openModal() {
  const store = createAppStore([createThunkMiddleware()]);
  render(
    <Provider store={store}>
      <button type="button" onClick={() => store.dispatch(modalOpened('SHARE'))}>
        Open
      </button>
      <WorkspaceModalManager modals={{ SHARE: Dialog, SHORTCUTS: Dialog }} />
    </Provider>,
  );
  await userEvent.click(screen.getByText('Open'));
  return store;
}

it('is named by its heading, also when that comes late, and never by a text', async () => {
  function Content() {
    const [isLoaded, load] = useReducer(() => true, false);
    return (
      <>
        <div className="ProseMirror">
          <h1>Oak and ash</h1>
        </div>
        <button type="button" onClick={load}>
          Load
        </button>
        {isLoaded && <h2>Sharing</h2>}
      </>
    );
  }
  render(
    <Provider store={createAppStore([])}>
      <Modal>
        <Content />
      </Modal>
    </Provider>,
  );
  await userEvent.click(screen.getByText('Load'));
  await screen.findByRole('dialog', { name: 'Sharing' });
});

it('closes one layer for each Escape, and gives the focus back', async () => {
  const store = await openModal();
  await userEvent.click(screen.getByText('Rights'));
  await userEvent.keyboard('{Escape}');
  expect([screen.queryByText('Choices'), activeModalIdSelector(store.getState())]).toEqual([null, 'SHARE']);
  await userEvent.keyboard('{Escape}');
  expect(activeModalIdSelector(store.getState())).toBeNull();
  expect(document.activeElement).toBe(screen.getByText('Open'));
});

it('takes an Escape from its first drawing on', async () => {
  const close = vi.fn();
  const Late = lazy(async () => ({ default: () => <Modal close={close} /> }));
  const observer = new MutationObserver(() => fireEvent.keyDown(document.body, { key: 'Escape' }));
  observer.observe(document.body, { childList: true });
  render(
    <Provider store={createAppStore([])}>
      <Late />
    </Provider>,
  );
  await screen.findByRole('dialog');
  observer.disconnect();
  expect(close).toHaveBeenCalledOnce();
});

it('keeps Escape for a modal after the one before it has left', async () => {
  const store = await openModal();
  act(() => void store.dispatch(modalOpened('SHORTCUTS')));
  await act(() => new Promise((resolve) => setTimeout(resolve, 650)));
  await userEvent.keyboard('{Escape}');
  expect(activeModalIdSelector(store.getState())).toBeNull();
});

it.each([
  ['Choices', true],
  ['Title', false],
  ['Rights', false],
])('after a click on %s the popup is open: %s', async (text, isOpen) => {
  await openModal();
  await userEvent.click(screen.getByText('Rights'));
  await userEvent.click(screen.getByText(text));
  expect(screen.queryByText('Choices') !== null).toBe(isOpen);
});
