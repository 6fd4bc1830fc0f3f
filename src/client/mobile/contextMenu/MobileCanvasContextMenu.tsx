import type { RefObject } from 'react';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { getIsAnnotationModeEnabled } from '../../element/drawing/annotation/annotationSelector.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { selectAllElements, setSelectionAdditive } from '../../element/selection/selectionActions.ts';
import { selectAllInList } from '../../list/listShortcutActions.ts';
import { useAppDispatch, useAppStore } from '../../store/storeHooks.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { selectCanRedo, selectCanUndo } from '../../utils/undoRedo/undoRedoSelector.ts';
import { canPasteFromMenu, pasteFromMenu } from '../../workspace/clipboard/pasteFromMenu.ts';
import { getMenuLocation } from '../../workspace/contextMenu/menuOpening.ts';
import { getOnboardingDisableToolbar } from '../../workspace/onboarding/onboardingSelector.ts';
import { getPermissionsAround } from '../../workspace/rootList/rootListSelector.ts';
import { useContextMenuGestureRecognizer } from '../../workspace/touchGestures/useContextMenuGestureRecognizer.ts';
import { useHoldGestureRecognizer } from '../../workspace/touchGestures/useHoldGestureRecognizer.ts';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetMenu } from '../structural/sheet/menu/SheetMenu.tsx';
import { Sheet } from '../structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '../structural/sheet/sheetParts.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const CONTEXT_MENU_EVENT_NAME = 'mobile_contextmenu';

const isEmptyPlace = (target: EventTarget | null) => target instanceof Element && !target.closest('[data-element-id]');

function MobileCanvasContextMenuContent({ location }: { location: ElementLocation }) {
  const dispatch = useAppDispatch();
  // The menu goes by the state at its opening, so that it keeps its shape while it slides away.
  const [state] = useState(useAppStore().getState);

  function selectAll() {
    dispatch(isLocationOnCanvas(location) ? selectAllElements() : selectAllInList(location.parentId));
    // In an additive selection, a tap takes out what is not meant.
    dispatch(setSelectionAdditive(true));
  }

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
      visible: canPasteFromMenu(state, getPermissionsAround(state, { location })),
      onClick: () => void dispatch(pasteFromMenu(location)),
    },
    {
      label: 'Select all',
      icon: <Icon name="context-menu-select-all" />,
      onClick: selectAll,
    },
  ];

  return <SheetMenu menuItems={menuItems.map((item) => ({ ...item, dismissSheetOnSelect: true }))} />;
}

/** Opens on a tap of two fingers, and on a finger or a right click that rests on an empty place. */
export function MobileCanvasContextMenu({ workspaceRef }: { workspaceRef: RefObject<HTMLElement | null> }) {
  const store = useAppStore();
  const sheet = useSheet(SheetType.CanvasContextMenu);
  const { dispatchOpenSheet } = sheet;
  const [menu, setMenu] = useState<{ location: ElementLocation; openedAt: number }>();
  useContextMenuGestureRecognizer(workspaceRef, CONTEXT_MENU_EVENT_NAME);

  /** Answers whether there is a menu for that place. */
  const openAt = useCallback(
    (target: EventTarget | null, point: Point) => {
      const state = store.getState();
      // While the board is drawn on, a finger that rests is about to draw.
      if (getOnboardingDisableToolbar(state) || getIsAnnotationModeEnabled(state)) return false;
      if (!(target instanceof Element)) return false;
      const location = store.dispatch(getMenuLocation(target, point));
      if (!location) return false;

      store.dispatch(finishCurrentEditing());
      setMenu({ location, openedAt: performance.now() });
      dispatchOpenSheet();
      return true;
    },
    [store, dispatchOpenSheet],
  );

  // The inbox lies in a sheet, beside the workspace.
  const pageRef = useRef(document.body);
  useHoldGestureRecognizer(pageRef, ({ target, location }) => isEmptyPlace(target) && openAt(target, location));

  useEffect(() => {
    function handleMenuEvent(event: Event) {
      if (!(event instanceof MouseEvent)) return;
      if (event.type === 'contextmenu' && !isEmptyPlace(event.target)) return;
      if (openAt(event.target, getClientPoint(event))) event.preventDefault();
    }

    window.addEventListener(CONTEXT_MENU_EVENT_NAME, handleMenuEvent);
    window.addEventListener('contextmenu', handleMenuEvent);
    return () => {
      window.removeEventListener(CONTEXT_MENU_EVENT_NAME, handleMenuEvent);
      window.removeEventListener('contextmenu', handleMenuEvent);
    };
  }, [openAt]);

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
