import { lazyView } from '../../routing/lazyView.tsx';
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
import './MobileTrashSheet.scss';

const TrashPopupContent = lazyView(
  async () => (await import('../../workspace/toolbar/trash/popup/TrashPopup.tsx')).TrashPopupContent,
);

export const MobileTrashSheet = ({ currentBoardId }: { currentBoardId: string }) => (
  <Sheet {...useSheet(SheetType.Trash)} defaultSnapPoint={1}>
    <SheetBackdrop />
    <SheetContainer>
      <SheetHeader>
        <SheetHeading>Trash</SheetHeading>
        <SheetCloseButton />
      </SheetHeader>
      <SheetContent className="MobileTrash">
        <TrashPopupContent currentBoardId={currentBoardId} />
      </SheetContent>
    </SheetContainer>
  </Sheet>
);
