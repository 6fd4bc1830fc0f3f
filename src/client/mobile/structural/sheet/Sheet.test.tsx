import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { type SheetProps, useSheet } from './hooks/useSheet.ts';
import { Sheet } from './Sheet.tsx';
import { SheetPortalMountPoint } from './SheetPortal.ts';
import { closeSheet, openSheet } from './sheetActions.ts';
import { SheetContainer, SheetContent } from './sheetParts.tsx';
import { getIsSheetOpen, getSheetActiveSnapPoint } from './sheetSelectors.ts';
import { getNewActiveSnapPoint, initialiseSnapPoints } from './utils/snapPointUtils.ts';

const ROW_HEIGHT = 200;

beforeEach(() => {
  vi.stubGlobal('innerHeight', 1000);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(
    () => document.querySelectorAll('.Sheet p').length * ROW_HEIGHT,
  );
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function GrowingSheet(options: Partial<SheetProps>) {
  const [rows, setRows] = useState([0]);
  return (
    <Sheet {...useSheet('Inbox')} openByDefault {...options}>
      <SheetContainer>
        <SheetContent>
          {rows.map((row) => (
            <p key={row} />
          ))}
          <button type="button" onClick={() => setRows([...rows, rows.length])}>
            More
          </button>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}

function show(options: Partial<SheetProps>) {
  const { store, unmount } = renderWithStores(
    <>
      <GrowingSheet {...options} />
      <SheetPortalMountPoint />
    </>,
  );
  const restsAt = (snapPoint: number) =>
    waitFor(() => expect(getSheetActiveSnapPoint('Inbox')(store.getState())).toBe(snapPoint));
  return { store, unmount, restsAt };
}

describe('a sheet', () => {
  it('follows the height of its content, up to its cap', async () => {
    const { restsAt } = show({ defaultSnapPoint: '0.5max' });
    await restsAt(0.2);
    fireEvent.click(screen.getByText('More'));
    await restsAt(0.4);
    fireEvent.click(screen.getByText('More'));
    await restsAt(0.5);
    expect(screen.getByRole('dialog').style.transform).toBe('translateY(-500px)');
  });

  it('gives its content the height that it will have, though a page out of sight has not slid it up yet', async () => {
    vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
      return new DOMRect(0, this.matches('[data-scrollable]') ? 1060 : 1000);
    });
    const { restsAt } = show({ defaultSnapPoint: 0.5 });
    await restsAt(0.5);
    await waitFor(() =>
      expect(document.querySelector<HTMLElement>('[data-scrollable]')?.style.height).toContain('440px'),
    );
  });

  it('counts content that comes while it is being placed', async () => {
    const { store, restsAt } = show({});
    const stop = store.subscribe(() => {
      if (getSheetActiveSnapPoint('Inbox')(store.getState()) === 0) return;
      stop();
      screen.getByRole('dialog').append(document.createElement('p'));
    });
    await restsAt(0.4);
  });

  it('stays when it is opened again while it slides away', async () => {
    const onCloseTransitionEnd = vi.fn();
    const { store, restsAt } = show({ defaultSnapPoint: 1, onCloseTransitionEnd });
    await restsAt(1);

    act(() => void store.dispatch(closeSheet('Inbox')));
    act(() => void store.dispatch(openSheet('Inbox')));
    await restsAt(1);
    expect(onCloseTransitionEnd).not.toHaveBeenCalled();

    fireEvent.keyDown(document.body, { key: 'Escape' });
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    expect(onCloseTransitionEnd).toHaveBeenCalledOnce();
  });

  it('does not stay open in the store once its view is gone', async () => {
    const { store, unmount, restsAt } = show({ defaultSnapPoint: 1 });
    await restsAt(1);
    unmount();
    expect(getIsSheetOpen('Inbox')(store.getState())).toBe(false);
  });

  it('takes the focus, keeps the Tab key inside, and gives the focus back', async () => {
    const opener = document.body.appendChild(document.createElement('button'));
    opener.focus();
    const { restsAt } = show({ defaultSnapPoint: 1 });
    await restsAt(1);
    expect(document.activeElement).toBe(screen.getByRole('dialog'));

    fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Tab', shiftKey: true });
    expect(document.activeElement).toBe(screen.getByText('More'));
    const leavesSheet = fireEvent.keyDown(screen.getByText('More'), { key: 'Tab' });
    expect(leavesSheet).toBe(false);

    fireEvent.keyDown(document.body, { key: 'Escape' });
    expect(document.activeElement).toBe(opener);
    opener.remove();
  });

  it.each([
    ['the keyboard', () => fireEvent(window, new Event('keyboardWillShow'))],
    ['the sheet of a tool', (open: () => void) => act(open)],
  ])('rises before %s', async (_name, cover) => {
    const { store, restsAt } = show({ defaultSnapPoint: 0.5, snapPoints: [0.5, 0.9] });
    await restsAt(0.5);
    cover(() => void store.dispatch(openSheet('ColorTool')));
    await restsAt(0.9);
  });
});

it.each([
  { top: 300, velocity: 0, preventDismiss: false, snapPoint: 0.5 },
  { top: 300, velocity: 1, preventDismiss: false, snapPoint: 1 },
  { top: 300, velocity: -2, preventDismiss: false, snapPoint: 0.5 },
  { top: 300, velocity: -4, preventDismiss: false, snapPoint: 0 },
  { top: 300, velocity: -4, preventDismiss: true, snapPoint: 0.5 },
  { top: 250, velocity: 0, preventDismiss: false, snapPoint: 0.5 },
])(
  'a sheet let go at $top with the speed $velocity settles at $snapPoint',
  ({ top, velocity, preventDismiss, snapPoint }) => {
    const snapPoints = initialiseSnapPoints([1, 0.5], preventDismiss);
    expect(getNewActiveSnapPoint({ currentY: top + 20, sheetTouchOffset: 20, velocity }, snapPoints)).toBe(snapPoint);
  },
);
