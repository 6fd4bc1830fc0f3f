import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { WORKSPACE_SECTIONS, type WorkspaceSection } from '../../workspace/workspaceConstants.ts';

/** The scrolling container from which an element is watched, and how far around it an element counts as visible. */
export type ObserverRootOptions = { rootSelector: string; rootMargin: string };

const DEFAULT_LIST_ROOT_MARGIN = '800px 0px 800px 0px';

const inList = (rootSelector: string): ObserverRootOptions => ({ rootSelector, rootMargin: DEFAULT_LIST_ROOT_MARGIN });

const TRASH_OBSERVER_CONFIG = inList('.TrashPopupContent .tab-panels');
const INBOX_OBSERVER_CONFIG = inList('.InboxScrollableList');
const QUICK_NOTES_OBSERVER_CONFIG = inList('.RootScrollableList');
const CANVAS_OBSERVER_CONFIG = { rootSelector: `#${CANVAS_VIEWPORT_ID}`, rootMargin: '400px 400px 400px 400px' };

export function getObserverRootOptions(boardSection?: WorkspaceSection, inTrash?: boolean): ObserverRootOptions {
  if (inTrash) return TRASH_OBSERVER_CONFIG;
  if (boardSection === WORKSPACE_SECTIONS.INBOX) return INBOX_OBSERVER_CONFIG;
  if (boardSection === WORKSPACE_SECTIONS.QUICK_NOTES) return QUICK_NOTES_OBSERVER_CONFIG;
  return CANVAS_OBSERVER_CONFIG;
}
