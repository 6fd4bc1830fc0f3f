import { useEffect } from 'react';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { preloadTaskEditing } from '../../element/taskList/loadableTaskViews.ts';
import { createNewTaskList } from '../../element/taskList/taskCreationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetMenu } from '../structural/sheet/menu/SheetMenu.tsx';
import { Sheet } from '../structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '../structural/sheet/sheetParts.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import { useImageChooser } from '../toolbar/tools/useImageChooser.tsx';

export function MobileQuickAddSheet({ rootId }: { rootId: string }) {
  const dispatch = useAppDispatch();
  const sheet = useSheet(SheetType.QuickAddMenu);
  const imageChooser = useImageChooser({ boardId: rootId, onChosen: sheet.dispatchCloseSheet });
  const location = buildListLocation({ listId: rootId });

  useEffect(() => {
    if (sheet.isSheetOpen) void preloadTaskEditing();
  }, [sheet.isSheetOpen]);

  const addNote = () =>
    unlessRefused(() => dispatch(createAndEditElement({ elementType: ElementType.CARD_TYPE, location })));
  const addTodo = () => unlessRefused(() => dispatch(createNewTaskList({ location })));

  return (
    <Sheet {...sheet} className="MobileQuickAddSheet" defaultSnapPoint="0.5max">
      <SheetBackdrop />
      <SheetContainer label="Add a quick note">
        <SheetContent>
          <SheetMenu
            menuItems={[
              { label: 'Note', icon: <Icon name="context-menu-card" />, onClick: addNote, dismissSheetOnSelect: true },
              {
                label: 'Todo',
                icon: <Icon name="context-menu-task-list" />,
                onClick: addTodo,
                dismissSheetOnSelect: true,
              },
              { label: 'Image', icon: <Icon name="context-menu-camera" />, onClick: imageChooser.choose },
            ]}
          />
          {imageChooser.input}
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
