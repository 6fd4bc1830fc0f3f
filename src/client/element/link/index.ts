import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getShowMedia, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { registerLink } from '#common/links/index.ts';
import { LINK_PREVIEW_SIZE } from '#common/links/linkConstants.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { LINK_TITLE_EDITOR_KEY } from '../editing/elementEditorUtils.ts';

// These heights are in grid units, as the style sheet sets them.
const ENTRY_HEIGHT = 5;
const DETAILS_HEIGHT = 7;

function estimateHeight(element: MaybeElement, width: number) {
  if (!getUrl(element)) return ENTRY_HEIGHT;
  return DETAILS_HEIGHT + (getShowMedia(element) ? (width * LINK_PREVIEW_SIZE.height) / LINK_PREVIEW_SIZE.width : 0);
}

export function registerLinkViews() {
  const { COLOR, MEDIA, CAPTION, REACTION } = TOOLBAR_TOOLS;
  const selected = [COLOR, MEDIA, CAPTION, REACTION, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT];

  registerLink({
    containerComponent: lazyView(() => import('./LinkContainer.tsx'), 'LinkContainer'),
    presentationalComponent: lazyView(() => import('./Link.tsx'), 'Link'),
    mainEditorKey: LINK_TITLE_EDITOR_KEY,
    creationTool: 'ELEMENT_LINK',
    estimateHeight,
    earlyTyping: {
      [LINK_TITLE_EDITOR_KEY]: {
        appliesTo: (link) => !getUrl(link),
        loadSave: async () => (await import('./linkActions.ts')).enterFirstLinkUrl,
      },
    },
    tools: { selected, editing: selected, editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION },
  });
}
