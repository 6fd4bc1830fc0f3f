import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { canShareCurrentBoard } from '../../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetHeading,
} from '../structural/sheet/sheetParts.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const MobileSharingTabs = lazyView(async () => (await import('./MobileSharingTabs.tsx')).MobileSharingTabs);

export function MobileSharingSheet({ boardId }: { boardId: string }) {
  const sheet = useSheet(SheetType.Sharing);
  const canShare = useAppSelector(canShareCurrentBoard);
  if (!canShare) return null;

  return (
    <Sheet {...sheet} className="MobileSharingSheet" defaultSnapPoint={1}>
      <SheetBackdrop />
      <SheetContainer>
        <SheetHeader>
          <SheetHeading>Share this board</SheetHeading>
          <SheetCloseButton />
        </SheetHeader>
        <SheetContent>
          <MobileSharingTabs key={boardId} boardId={boardId} />
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
