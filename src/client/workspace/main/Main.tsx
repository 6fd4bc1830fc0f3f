import type { ComponentType } from 'react';
import { Canvas } from '../../canvas/Canvas.tsx';
import { CanvasErrorBoundary } from '../../canvas/error/CanvasErrorBoundary.tsx';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { LoadableCanvasDebugOverlays } from '../../debug/loadableDebugViews.tsx';
import { InboxContainer } from '../../inbox/InboxContainer.tsx';
import { InboxErrorBoundary } from '../../inbox/InboxErrorBoundary.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { LoadableBoardTemplatePicker } from '../boardTemplatePickerPopup/LoadableBoardTemplatePicker.tsx';
import { MainLayout } from './MainLayout.tsx';

type BoardProps = { currentBoardId: string };

export function Main({
  currentBoardId,
  InboxView = InboxContainer,
}: BoardProps & { InboxView?: ComponentType<BoardProps> }) {
  const hasBoard = useAppSelector((state) => Boolean(getCurrentBoard(state, { currentBoardId })));
  if (!hasBoard) return null;

  return (
    <MainLayout
      canvasComponent={
        <CanvasErrorBoundary currentBoardId={currentBoardId}>
          <Canvas boardId={currentBoardId} DebugOverlays={LoadableCanvasDebugOverlays} />
          <LoadableBoardTemplatePicker boardId={currentBoardId} />
        </CanvasErrorBoundary>
      }
      inboxComponent={
        <InboxErrorBoundary currentBoardId={currentBoardId}>
          <InboxView currentBoardId={currentBoardId} />
        </InboxErrorBoundary>
      }
    />
  );
}
