import { Icon } from '#client/components/icons/Icon.tsx';
import { finishCurrentEditing } from '#client/element/editing/currentlyEditingActions.ts';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const Menu = lazyView(() => import('./MobileElementContextMenuContent.tsx'), 'MobileElementContextMenuContent');

export function MobileContextMenuTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const sheet = useSheet(SheetType.ContextMenuTool);

  function open() {
    dispatch(finishCurrentEditing());
    sheet.dispatchOpenSheet();
  }

  return (
    <>
      <ToolbarTool className="MobileContextMenuTool" name={item.name} isOpen={sheet.isSheetOpen} onClick={open}>
        <Icon name="toolbar-context-menu" />
      </ToolbarTool>
      <Sheet {...sheet} defaultSnapPoint="0.5max">
        <SheetBackdrop clear />
        <SheetContainer label={item.name}>
          <SheetContent>
            <Menu />
          </SheetContent>
        </SheetContainer>
      </Sheet>
    </>
  );
}
