import type { RefObject } from 'react';
import { useEffect, useState } from 'react';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { selectAllElements } from '../../element/selection/selectionActions.ts';
import { selectAllInList } from '../../list/listShortcutActions.ts';
import { useAppDispatch, useAppStore } from '../../store/storeHooks.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { selectCanRedo, selectCanUndo } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getClipboardSave } from '../../workspace/clipboard/clipboardSelectors.ts';
import { pasteElements } from '../../workspace/clipboard/pasteElements.ts';
import { getMenuLocation } from '../../workspace/contextMenu/menuOpening.ts';
import { getOnboardingDisableToolbar } from '../../workspace/onboarding/onboardingSelector.ts';
import { useContextMenuGestureRecognizer } from '../../workspace/touchGestures/useContextMenuGestureRecognizer.ts';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetMenu } from '../structural/sheet/menu/SheetMenu.tsx';
import { Sheet } from '../structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '../structural/sheet/sheetParts.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const CONTEXT_MENU_EVENT_NAME = 'mobile_contextmenu';

function MobileCanvasContextMenuContent({ location }: { location: ElementLocation }) {
  const dispatch = useAppDispatch();
  // As they were at the opening, so that the menu keeps its shape while it slides away.
  const [state] = useState(useAppStore().getState);

  const menuItems = [
    {
      label: 'Undo',
      icon: <Icon name="context-menu-undo" />,
      visible: selectCanUndo(state),
      onClick: () => dispatch(undoAction()),
    },
    {
      label: 'Redo',
      icon: <Icon name="context-menu-redo" />,
      visible: selectCanRedo(state),
      onClick: () => dispatch(redoAction()),
    },
    {
      label: 'Paste',
      icon: <Icon name="context-menu-paste" />,
      visible: Boolean(getClipboardSave(state)),
      onClick: () => unlessRefused(() => dispatch(pasteElements({ location }))),
    },
    {
      label: 'Select all',
      icon: <Icon name="context-menu-select-all" />,
      onClick: () => dispatch(isLocationOnCanvas(location) ? selectAllElements() : selectAllInList(location.parentId)),
    },
  ];

  return <SheetMenu menuItems={menuItems.map((item) => ({ ...item, dismissSheetOnSelect: true }))} />;
}

/** Opens on a tap of two fingers, and where the browser reports a long press on an empty place. */
export function MobileCanvasContextMenu({ workspaceRef }: { workspaceRef: RefObject<HTMLElement | null> }) {
  const store = useAppStore();
  const sheet = useSheet(SheetType.CanvasContextMenu);
  const { dispatchOpenSheet } = sheet;
  const [menu, setMenu] = useState<{ location: ElementLocation; openedAt: number }>();
  useContextMenuGestureRecognizer(workspaceRef, CONTEXT_MENU_EVENT_NAME);

  useEffect(() => {
    function open(event: Event) {
      if (!(event instanceof MouseEvent && event.target instanceof Element)) return;
      if (event.type === 'contextmenu' && event.target.closest('[data-element-id]')) return;
      if (getOnboardingDisableToolbar(store.getState())) return;
      const location = store.dispatch(getMenuLocation(event.target, { x: event.clientX, y: event.clientY }));
      if (!location) return;

      event.preventDefault();
      store.dispatch(finishCurrentEditing());
      setMenu({ location, openedAt: event.timeStamp });
      dispatchOpenSheet();
    }

    window.addEventListener(CONTEXT_MENU_EVENT_NAME, open);
    window.addEventListener('contextmenu', open);
    return () => {
      window.removeEventListener(CONTEXT_MENU_EVENT_NAME, open);
      window.removeEventListener('contextmenu', open);
    };
  }, [store, dispatchOpenSheet]);

  return (
    <Sheet {...sheet} className="MobileCanvasContextMenu">
      <SheetBackdrop />
      <SheetContainer label="Board menu">
        <SheetContent>
          {menu && <MobileCanvasContextMenuContent key={menu.openedAt} location={menu.location} />}
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
