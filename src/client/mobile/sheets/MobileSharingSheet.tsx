import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { canShareCurrentBoard } from '../../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const MobileSharingTabs = lazyView(() => import('./MobileSharingTabs.tsx'), 'MobileSharingTabs');

export function MobileSharingSheet({ boardId }: { boardId: string }) {
  const sheet = useSheet(SheetType.Sharing);
  const canShare = useAppSelector(canShareCurrentBoard);
  if (!canShare) return null;

  return (
    <HeadedSheet {...sheet} className="MobileSharingSheet" defaultSnapPoint={1} heading="Share this board">
      <MobileSharingTabs key={boardId} boardId={boardId} />
    </HeadedSheet>
  );
}
