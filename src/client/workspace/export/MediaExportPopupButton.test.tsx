import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { notifyBoardExport } from '#common/export/exportActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getSessionId } from '../../device/deviceSessionService.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { MediaExportPopupButton } from './MediaExportPopupButton.tsx';

vi.mock('../../utils/services/mediaService.ts', () => ({ mediaService: { export: { exportBoardMedia: vi.fn() } } }));

it.each([false, true])(
  'neither waits nor announces when the archive comes before the answer, mailed: %s',
  async (isMailed) => {
    const file = { url: 'address', size: 3 };
    const { store } = renderWithStores(
      <MediaExportPopupButton boardId="board" />,
      setCurrentUser({ _id: 'ada', clientId: '00000a' }),
      loadTestElements(
        { id: 'board', elementType: 'BOARD', location: undefined },
        { id: 'file', elementType: 'FILE', location: onCanvas('board'), content: { file } },
      ),
    );
    const finish = () =>
      notifyBoardExport({ id: 'board', userId: 'ann', sessionId: getSessionId(), fileName: 'a.zip', downloadUrl: '' });
    vi.mocked(mediaService.export.exportBoardMedia).mockImplementation(async () => {
      act(() => void store.dispatch(finish()));
      return { data: { isMailed } } as never;
    });
    fireEvent.click(screen.getByRole('button'));
    screen.getByRole('status');
    await screen.findByRole('button');
    expect(popupOpenSelector(PopupId.EXPORT_BOARD)(store.getState())).toBe(false);
  },
);
