import { act, fireEvent, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { lazy, type ReactNode, useReducer } from 'react';
import { Provider } from 'react-redux';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { SheetPortalMountPoint } from '../../mobile/structural/sheet/SheetPortal.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { ErrorSheet } from '../error/ErrorSheet.tsx';
import { PopupPanel } from '../popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../popupPanel/PopupToolButton.tsx';
import { FullScreenErrorModal } from './FullScreenErrorModal.tsx';
import { Modal } from './Modal.tsx';
import { ModalManager } from './ModalManager.tsx';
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

describe('a notice that opens by itself', () => {
  async function typeUnder(notice: ReactNode) {
    vi.useFakeTimers({ shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime });
    const draw = (view?: ReactNode) => (
      <Provider store={store}>
        <input aria-label="Note" />
        {view}
        <SheetPortalMountPoint />
      </Provider>
    );
    const store = createAppStore([createThunkMiddleware()]);
    const { rerender } = render(draw());
    const field = screen.getByRole<HTMLInputElement>('textbox');
    await user.type(field, 'Oak');
    rerender(draw(notice));
    await user.keyboard(' and elm');
    return { user, field, pause: () => act(() => vi.advanceTimersByTimeAsync(2500)) };
  }

  it('is seen when its reader pauses, and has the keys once the text is left', async () => {
    const close = vi.fn();
    const { user, field, pause } = await typeUnder(<FullScreenErrorModal close={close}>No room</FullScreenErrorModal>);
    expect(screen.queryByRole('alertdialog')).toBeNull();

    await pause();
    screen.getByRole('alertdialog');
    await user.keyboard(', too{Escape}');
    expect([field.value, close.mock.calls.length]).toEqual(['Oak and elm, too', 0]);

    act(() => field.blur());
    await act(() => vi.advanceTimersByTimeAsync(200));
    expect(document.activeElement).toBe(screen.getByRole('alertdialog'));
    await user.keyboard('{Escape}');
    expect(close).not.toHaveBeenCalled();
    await pause();
    await user.keyboard('{Escape}');
    expect(close).toHaveBeenCalledOnce();
  });

  it('takes the Escape of a pause, which then ends nothing below it', async () => {
    const [close, leaveText] = [vi.fn(), vi.fn()];
    const { user, field, pause } = await typeUnder(<FullScreenErrorModal close={close}>No room</FullScreenErrorModal>);
    field.addEventListener('keydown', leaveText);
    await user.keyboard('{Escape}');
    expect([close.mock.calls.length, leaveText.mock.calls.length]).toEqual([0, 1]);
    await pause();
    await user.keyboard('{Escape}');
    expect([close.mock.calls.length, leaveText.mock.calls.length]).toEqual([1, 1]);
  });

  it('leaves its reader in the text when it is closed in a pause', async () => {
    function Notice() {
      const [isOpen, close] = useReducer(() => false, true);
      return isOpen && <FullScreenErrorModal close={close}>No room</FullScreenErrorModal>;
    }
    const { user, field, pause } = await typeUnder(<Notice />);
    await pause();
    await user.click(screen.getByRole('button', { name: 'Close' }));
    await user.keyboard(', too');
    expect(field.value).toBe('Oak and elm, too');
  });

  it('leaves the keys to whoever writes also while its view is fetched', async () => {
    const Welcome = lazyView(() => new Promise<{ Welcome: () => null }>(() => {}), 'Welcome');
    const { field } = await typeUnder(
      <ModalManager opensByItself>
        <Welcome />
      </ModalManager>,
    );
    expect(field.value).toBe('Oak and elm');
  });

  it('has fields of its own to write in', async () => {
    const { user, field, pause } = await typeUnder(
      <Modal opensByItself>
        <input aria-label="Answer" />
      </Modal>,
    );
    await pause();
    const answer = screen.getByRole<HTMLInputElement>('textbox', { name: 'Answer' });
    await user.click(answer);
    await user.keyboard('Bees');
    expect([field.value, answer.value]).toEqual(['Oak and elm', 'Bees']);
    screen.getByRole('dialog');
  });

  it('waits on a phone until the text is left', async () => {
    const sheet = (
      <ErrorSheet sheetId="Error" className="" contentClassName="">
        No room
      </ErrorSheet>
    );
    const { field, pause } = await typeUnder(sheet);
    await pause();
    expect([field.value, screen.queryByText('No room')]).toEqual(['Oak and elm', null]);
    field.blur();
    await pause();
    screen.getByText('No room');
  });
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
