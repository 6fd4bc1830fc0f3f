import { finishCurrentEditing } from '../../../../../../element/editing/currentlyEditingActions.ts';
import { useSheet } from '../../../../../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../../../../../mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetHeader,
  SheetHeading,
} from '../../../../../../mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '../../../../../../mobile/structural/sheet/sheetTypes.ts';
import { useAppDispatch } from '../../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../../toolbarTypes.ts';
import { ToolbarTool } from '../../../ToolbarTool.tsx';
import { IconToolPicture } from '../IconTool.tsx';
import { MobileIconSheetContent } from './MobileIconSheetContent.tsx';

const SNAP_POINTS = [0.5, 0.9];

export function MobileIconTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const sheet = useSheet(SheetType.IconTool);

  // The recommended icons follow the title, which may still be being typed.
  function open() {
    dispatch(finishCurrentEditing());
    sheet.dispatchOpenSheet();
  }

  return (
    <>
      <ToolbarTool
        className="MobileIconTool custom-mobile-tool"
        name={item.name}
        isOpen={sheet.isSheetOpen}
        onClick={open}
      >
        <IconToolPicture element={selectedElements.first()} />
      </ToolbarTool>
      <Sheet {...sheet} className="MobileIconSheet" defaultSnapPoint={0.5} snapPoints={SNAP_POINTS}>
        <SheetBackdrop clear />
        <SheetContainer>
          <SheetHeader>
            <SheetHeading>Icon</SheetHeading>
            <SheetCloseButton />
          </SheetHeader>
          <MobileIconSheetContent selectedElements={selectedElements} />
        </SheetContainer>
      </Sheet>
    </>
  );
}
