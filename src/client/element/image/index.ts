import type { MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_PLACEHOLDER_DEFAULT_HEIGHT } from '#common/images/imageConstants.ts';
import { registerImage } from '#common/images/index.ts';
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { DETAILS_HEIGHT } from '../file/index.ts';
import { getShownAspectRatio, getStandInFile } from './imageElementUtils.ts';

/** The height of one line, in grid units. */
const CAPTION_HEIGHT = 4;

function estimateHeight(element: MaybeElement, width: number) {
  const ratio = getShownAspectRatio(element);
  const pictureHeight = ratio ? width / ratio : IMAGE_PLACEHOLDER_DEFAULT_HEIGHT;
  const height = getStandInFile(element) ? DETAILS_HEIGHT : pictureHeight;
  return height + (getShowCaption(element) ? CAPTION_HEIGHT : 0);
}

export const registerImageViews = () =>
  registerImage({
    containerComponent: lazyView(() => import('./ImageContainer.tsx'), 'ImageContainer'),
    presentationalComponent: lazyView(() => import('./Image.tsx'), 'Image'),
    mainEditorKey: ElementType.IMAGE_TYPE,
    creationTool: 'TOOL_IMAGE',
    earlyTyping: null,
    modalComponent: lazyView(() => import('./modal/ImageModal.tsx'), 'ImageModal'),
    estimateHeight,
    tooltip: isPlatformMac(platformSingleton) ? '⌃⌘I' : 'Ctrl+Alt+I',
    tools: {
      selected: [
        TOOLBAR_TOOLS.COLOR,
        TOOLBAR_TOOLS.CAPTION,
        TOOLBAR_TOOLS.SHOW_BACKGROUND,
        TOOLBAR_TOOLS.IMAGE_EDIT,
        TOOLBAR_TOOLS.EDIT_DRAWING,
        TOOLBAR_TOOLS.REACTION,
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
