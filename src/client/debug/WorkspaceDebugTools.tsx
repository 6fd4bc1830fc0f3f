import { useEffect } from 'react';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import { useBodyClass } from '../utils/react/useBodyClass.ts';
import { DEBUG_TOOLS } from './debugConstants.ts';
import { debugToolProperty, isDebugToolbarEnabledSelector } from './debugStateSelector.ts';
import { printUsefulDetails } from './log/printUsefulDetails.ts';
import { DragDebugOverlay } from './overlays/DragDebugOverlay.tsx';
import { SimulatedKeyboard } from './overlays/SimulatedKeyboard.tsx';
import { SimulatedSafeArea } from './overlays/SimulatedSafeArea.tsx';
import { DebugToolbar } from './toolbar/DebugToolbar.tsx';
import './WorkspaceDebugTools.scss';

/** The switches that need no more than a rule in the style sheet. They keep working while the toolbar is hidden. */
const CLASS_SWITCHES = [
  ['debug-document-view', debugToolProperty(DEBUG_TOOLS.ZOOM, 'documentView')],
  ['debug-hide-annotation-overlay', debugToolProperty(DEBUG_TOOLS.DRAWING, 'hideOverlay')],
  ['debug-drag-group', debugToolProperty(DEBUG_TOOLS.DND, 'showElementDragGroupPositioner')],
  ['debug-drag-previews', debugToolProperty(DEBUG_TOOLS.DND, 'showElementDragPreviewPositioner')],
  ['editor-debug-highlight', debugToolProperty(DEBUG_TOOLS.TIPTAP_EDITOR, 'highlightEditors')],
] as const;

function ClassSwitch({ entry: [className, isOn] }: { entry: (typeof CLASS_SWITCHES)[number] }) {
  useBodyClass(useAppSelector(isOn) && className);
  return null;
}

export function WorkspaceDebugTools() {
  const { getState } = useAppStore();
  const hasToolbar = useAppSelector(isDebugToolbarEnabledSelector);

  useEffect(() => {
    Object.assign(globalThis, { _qv_details: () => printUsefulDetails(getState()) });
  }, [getState]);

  return (
    <>
      {CLASS_SWITCHES.map((entry) => (
        <ClassSwitch key={entry[0]} entry={entry} />
      ))}
      <DragDebugOverlay />
      <SimulatedKeyboard />
      <SimulatedSafeArea />
      {hasToolbar && <DebugToolbar />}
    </>
  );
}
