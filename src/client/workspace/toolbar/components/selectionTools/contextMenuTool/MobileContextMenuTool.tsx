import { Icon } from '../../../../../components/icons/Icon.tsx';
import { finishCurrentEditing } from '../../../../../element/editing/currentlyEditingActions.ts';
import { useSheet } from '../../../../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../../../../mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '../../../../../mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '../../../../../mobile/structural/sheet/sheetTypes.ts';
import { lazyView } from '../../../../../routing/lazyView.tsx';
import { useAppDispatch } from '../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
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
