import { getCurrentBoardCanvasOriginPx } from '#client/element/selectors/currentBoardSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getUnconstrainedPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { canGiveFeedback } from '#common/permissions/permissionUtil.ts';
import { LiveCursorDisplay } from './LiveCursorDisplay.tsx';
import { LiveCursorTracker } from './LiveCursorTracker.ts';

/** Stands in the canvas document. Those who may only look on see the others' pointers without showing their own. */
export function CanvasLiveCursors({ viewport }: { viewport: HTMLElement }) {
  const originPx = useAppSelector(getCurrentBoardCanvasOriginPx);
  const isShownToOthers = useAppSelector((state) => canGiveFeedback(getUnconstrainedPermissions(state)));

  return (
    <>
      {isShownToOthers && <LiveCursorTracker viewport={viewport} />}
      <LiveCursorDisplay translation={originPx} />
    </>
  );
}
