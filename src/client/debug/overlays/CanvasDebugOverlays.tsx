/*
 * Draws two debugging aids on the board: a marker at the origin of the canvas document, and the
 * layout that document mode has worked out. Each has its own switch in the debug state, and the
 * layout also waits until the store holds one.
 */
import { getCurrentBoardCanvasOriginPx } from '../../element/selectors/currentBoardSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { DEBUG_TOOLS } from '../debugConstants.ts';
import { debugToolProperty, getDocumentModeLayout, isDebugToolbarToolEnabled } from '../debugStateSelector.ts';
import { DocumentModeCanvasDebugger } from './DocumentModeCanvasDebugger.tsx';
import './CanvasDebugOverlays.scss';

function DebugCanvasDocOrigin() {
  const origin = useAppSelector(getCurrentBoardCanvasOriginPx);
  // The offsets are negated: an origin of x 40, y 30 puts the marker at left -40, top -30.
  return <div className="DebugCanvasDocOrigin" style={{ left: -origin.x, top: -origin.y }} />;
}

/** Stands in the canvas document, and so scrolls and zooms with the elements. */
export function CanvasDebugOverlays() {
  const showsOrigin = useAppSelector(debugToolProperty(DEBUG_TOOLS.ZOOM, 'showOrigin'));
  const showsLayout = useAppSelector(isDebugToolbarToolEnabled(DEBUG_TOOLS.DOCUMENT_MODE));
  const layout = useAppSelector(getDocumentModeLayout);
  const gridSize = useAppSelector(globalGridSizeSelector);

  return (
    <>
      {showsOrigin && <DebugCanvasDocOrigin />}
      {showsLayout && layout && <DocumentModeCanvasDebugger layout={layout} gridSize={gridSize} />}
    </>
  );
}
