/*
 * Renders the debug toolbar and the popups of its tools from a single table. The table is filtered
 * by app mode and walked twice, once for popups and once for buttons, so both come in the same
 * order. Buttons and popups share no props or callbacks: a button toggles its tool in the store,
 * and the popup reads that state to appear or vanish.
 */
import type { ComponentType } from 'react';
import { Icon } from '../../components/icons/Icon.tsx';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useBodyClass } from '../../utils/react/useBodyClass.ts';
import { DEBUG_TOOLS, type DebugToolName } from '../debugConstants.ts';
import { isDebugToolbarToolEnabled } from '../debugStateSelector.ts';
import { DebugTool, getToolClass } from './DebugTool.tsx';
import { DebugContext } from './debugInputs.tsx';
import {
  DragAndDropDebugToolPopup,
  DrawingDebugToolPopup,
  LiveCursorDebugToolPopup,
  ZoomDebugToolPopup,
} from './tools/canvasToolPopups.tsx';
import { MobileDebugToolPopup } from './tools/MobileDebugToolPopup.tsx';
import { OnboardingDebugToolPopup } from './tools/OnboardingDebugToolPopup.tsx';
import { ShareExtensionDebugToolPopup } from './tools/ShareExtensionDebugToolPopup.tsx';
import { TiptapEditorDebugToolPopup } from './tools/TiptapEditorDebugToolPopup.tsx';
import { ToastDebugTool } from './tools/ToastDebugTool.tsx';
import './DebugToolbar.scss';

/**
 * A tool marked isForMobile is left out unless the app is in mobile mode; the others are there in
 * both modes.
 */
type Tool = { toolName: DebugToolName; label: string; Popup: ComponentType; isForMobile?: boolean };

/**
 * The tool name also serves as the React key, so a tool may be listed only once.
 */
const TOOLS: Tool[] = [
  { toolName: DEBUG_TOOLS.MOBILE, label: 'Mobile', Popup: MobileDebugToolPopup, isForMobile: true },
  { toolName: DEBUG_TOOLS.DND, label: 'Drag and Drop', Popup: DragAndDropDebugToolPopup },
  { toolName: DEBUG_TOOLS.DRAWING, label: 'Drawing', Popup: DrawingDebugToolPopup },
  { toolName: DEBUG_TOOLS.LIVE_CURSOR, label: 'Live cursor', Popup: LiveCursorDebugToolPopup },
  { toolName: DEBUG_TOOLS.ZOOM, label: 'Zoom', Popup: ZoomDebugToolPopup },
  { toolName: DEBUG_TOOLS.TIPTAP_EDITOR, label: 'Tiptap editor', Popup: TiptapEditorDebugToolPopup },
  { toolName: DEBUG_TOOLS.SHARE_EXTENSION, label: 'Share Extension', Popup: ShareExtensionDebugToolPopup },
  { toolName: DEBUG_TOOLS.ONBOARDING, label: 'Onboarding', Popup: OnboardingDebugToolPopup },
];

/**
 * A popup that is switched off is unmounted, so what its components keep in local state, such as a
 * typed text, is gone when it opens again.
 */
function DebugPopup({ toolName, label, Popup }: Tool) {
  if (!useAppSelector(isDebugToolbarToolEnabled(toolName))) return null;

  // The context tells the switches and sliders inside which tool they write to, so the popups take
  // no props.
  return (
    <section className={`DebugPopup ${getToolClass(label)}Popup ${toolName}DebugToolPopup`} aria-label={label}>
      <h2>{label}</h2>
      <DebugContext value={toolName}>
        <Popup />
      </DebugContext>
    </section>
  );
}

/** A strip under the workspace. The popups of the tools that are on stand side by side above it. */
export function DebugToolbar() {
  const isMobile = useAppSelector(selectIsMobileAppMode);
  // This governs the popups as well: a mobile tool that is still on in the store shows no popup
  // outside mobile mode.
  const tools = TOOLS.filter(({ isForMobile }) => isMobile || !isForMobile);
  useBodyClass('debug-toolbar-enabled');

  return (
    <aside className="DebugToolbar" aria-label="Debug tools">
      <div className="popups">
        {tools.map((tool) => (
          <DebugPopup key={tool.toolName} {...tool} />
        ))}
      </div>
      <div className="debug-toolbar-wrapper">
        <Icon name="quorvine-logo-small" />
        <h1>Quorvine Debug Tools</h1>
        <ToastDebugTool />
        {tools.map((tool) => (
          <DebugTool key={tool.toolName} {...tool} />
        ))}
      </div>
    </aside>
  );
}
