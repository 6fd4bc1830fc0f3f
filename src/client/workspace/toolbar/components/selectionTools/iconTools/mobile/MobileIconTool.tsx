import { finishCurrentEditing } from '#client/element/editing/currentlyEditingActions.ts';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetHeader,
  SheetHeading,
} from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { ToolbarTool } from '#client/workspace/toolbar/components/ToolbarTool.tsx';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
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
