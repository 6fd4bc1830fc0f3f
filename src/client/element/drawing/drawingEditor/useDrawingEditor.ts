import { compact, isEqual } from 'es-toolkit';
import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUser, getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { getFullness } from '#common/drawings/drawingRoom.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';
import type { DrawingTarget } from '../../drafts/keepDraft.ts';
import { useDraft } from '../../drafts/useDraft.ts';
import { TOOL_MODES, type ToolMode } from './drawingEditorConstants.ts';
import { createPathStore, type PathStore } from './pathStore.ts';
import { getPenSize, type Pen, restylePaths, withColor, withSize } from './pathUtils.ts';
import { getTouchedIds } from './rebasePaths.ts';
import { useDrawingEditorToolbarState } from './useDrawingEditorToolbarState.ts';
import { usePenMode } from './usePenMode.ts';

type DrawingEditorOptions = {
  /** The element's strokes as they are stored now, in the editor's units. The same list until they change. */
  storedPaths: DrawingPaths;
  canvasScale: number;
  /** Where a draft of the strokes belongs. */
  target: DrawingTarget;
  /** Called only when something has changed. */
  onSave: (paths: DrawingPaths, touchedStrokeIds: string[]) => void;
  onClose: () => void;
};

const NO_IDS: ReadonlySet<string> = new Set();

function mayDraw(state: RootState, { frame, elementId }: DrawingTarget, boardId: string | null) {
  const permissions = getElementPermissions(state, { elementId: frame ? elementId : boardId });
  return (frame ? canWrite : canGiveFeedback)(permissions);
}

/** What "Discard" has taken back: after a slip of the pen, the next editor of the same drawing can redo it. */
const discardedStores = new Map<string, PathStore>();

/** Only "Discard" saves no strokes: an editor that goes in any other way, with its board or its window, does. */
function useSaving(store: PathStore, place: string, { storedPaths, target, onSave, onClose }: DrawingEditorOptions) {
  const { getState } = useAppStore();
  // An editor that goes with its board saves when the next one is the current board.
  const [boardId] = useState(() => getCurrentBoardId(getState()));
  const settledPaths = useRef(store.getPaths());
  const draft = useDraft(() => {
    const paths = compact([...store.getPaths(), store.getCurrentPath()]);
    const touchedIds = getTouchedIds(paths, settledPaths.current);
    if (touchedIds.length === 0) return undefined;
    const touched = new Set(touchedIds);
    const takeTouched = (from: DrawingPaths) => from.filter(({ id }) => touched.has(id));
    const before = takeTouched(settledPaths.current);
    return { kind: 'drawing', target, touchedIds, paths: takeTouched(paths), before };
  });
  useEffect(() => store.subscribe(draft.write), [store, draft]);

  // Somebody else may save the same drawing, and the element may have opened from the cache.
  useLayoutEffect(() => {
    if (storedPaths === settledPaths.current) return;
    store.rebase(settledPaths.current, storedPaths);
    settledPaths.current = storedPaths;
  }, [store, storedPaths]);

  function save() {
    store.endPath();
    // The draft waits until they may draw here again.
    if (!mayDraw(getState(), target, boardId)) return;
    const paths = store.getPaths();
    if (!isEqual(paths, settledPaths.current)) {
      onSave(paths, getTouchedIds(paths, settledPaths.current));
      discardedStores.delete(place);
    }
    settledPaths.current = paths;
    draft.clearIfSaved();
  }

  const saveOnLeaving = useEffectEvent(() => unlessRefused(save));
  useEffect(() => {
    const handleLeave = () => void saveOnLeaving();
    window.addEventListener('beforeunload', handleLeave);
    return () => {
      window.removeEventListener('beforeunload', handleLeave);
      handleLeave();
    };
  }, []);

  return {
    saveAndClose: () =>
      unlessRefused(() => {
        save();
        onClose();
      }),
    discardAndClose() {
      store.cancelPath();
      store.discard(settledPaths.current);
      discardedStores.set(place, store);
      draft.clearIfSaved();
      onClose();
    },
  };
}

/** All that the canvas, the toolbar and the keys of one editor share. None of it passes the application's store. */
export function useDrawingEditor(options: DrawingEditorOptions) {
  const { canvasScale, target } = options;
  const { getState } = useAppStore();
  const [place] = useState(() => JSON.stringify([getCurrentUserId(getState()), getCurrentBoardId(getState()), target]));
  const [store] = useState(() => discardedStores.get(place) ?? createPathStore(options.storedPaths));
  const { paths, undoStack, redoStack } = useSyncExternalStore(store.subscribe, store.getHistory);
  const [selectedIds, setSelectedIds] = useState(NO_IDS);
  // A selection has a style apart from the pen's: looking at a stroke does not change how the next one is drawn.
  const [selectedStyle, setSelectedStyle] = useState<Pick<Pen, 'strokeSize' | 'strokeColor'>>();
  const toolbar = useDrawingEditorToolbarState();
  const { toolMode, openPopup, setOpenPopup, strokeSize, strokeColor } = toolbar;
  const enableDrawingInkEffect = useAppSelector(
    (state) => !!getUserSetting(getCurrentUser(state), 'enableDrawingInkEffect'),
  );
  const pen: Pen = { strokeSize, strokeColor, ...selectedStyle, enableDrawingInkEffect, canvasScale };

  function setToolMode(mode: ToolMode) {
    store.endPath();
    if (mode !== TOOL_MODES.SELECT) select(NO_IDS);
    toolbar.setToolMode(mode);
  }

  function setStrokeColor(color: string | null) {
    store.setPaths(restylePaths(paths, selectedIds, withColor(color)));
    setSelectedStyle(selectedStyle && { ...selectedStyle, strokeColor: color });
    toolbar.setPreviousStrokeColor(strokeColor);
    toolbar.setStrokeColor(color);
  }

  function setStrokeSize(size: number) {
    store.setPaths(restylePaths(paths, selectedIds, withSize({ ...pen, strokeSize: size })));
    setSelectedStyle(selectedStyle && { ...selectedStyle, strokeSize: size });
    toolbar.setStrokeSize(size);
  }

  /** The toolbar takes on the style of a selection that begins, and of a stroke selected alone. */
  function select(ids: ReadonlySet<string>) {
    const [firstId] = ids;
    const first = paths.find(({ id }) => id === firstId);
    if (ids.size === 0) setSelectedStyle(undefined);
    if (first && (selectedIds.size === 0 || ids.size === 1)) {
      setSelectedStyle({ strokeSize: getPenSize(first, canvasScale), strokeColor: first.color });
    }
    setSelectedIds(ids);
  }

  return {
    ...{ store, paths, pen, toolMode, selectedIds, openPopup },
    ...{ setToolMode, setStrokeColor, setStrokeSize, select, setOpenPopup },
    ...useSaving(store, place, options),
    canUndo: undoStack.length > 0,
    canRedo: redoStack.length > 0,
    switchToPreviousColor: () => setStrokeColor(toolbar.previousStrokeColor),
    isPenMode: usePenMode(),
    hasFrame: !!options.target.frame,
    fullness: useMemo(() => getFullness(paths), [paths]),
  };
}

export type DrawingEditor = ReturnType<typeof useDrawingEditor>;
