import type { MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getFile, getImage, getShowMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { registerFile } from '#common/files/index.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';

/** In grid units, as the style sheet sets it. */
const DETAILS_HEIGHT = 6.5;

function estimateHeight(element: MaybeElement, width: number) {
  if (getShowMedia(element) === false) return DETAILS_HEIGHT;
  const image = getImage(element);
  if (image?.width && image.height) return DETAILS_HEIGHT + (width * image.height) / image.width;
  return DETAILS_HEIGHT + (getFile(element)?.mime?.startsWith('video/') ? (width * 9) / 16 : 0);
}

export function registerFileViews() {
  const { COLOR, DISPLAY_MODE, MEDIA_LOOP, MEDIA_AUTOPLAY, CAPTION, REACTION } = TOOLBAR_TOOLS;
  const selected = [
    COLOR,
    DISPLAY_MODE,
    MEDIA_LOOP,
    MEDIA_AUTOPLAY,
    CAPTION,
    REACTION,
    ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
  ];

  registerFile({
    containerComponent: lazyView(() => import('./FileContainer.tsx'), 'FileContainer'),
    presentationalComponent: lazyView(() => import('./File.tsx'), 'File'),
    mainEditorKey: ElementType.FILE_TYPE,
    creationTool: 'TOOL_UPLOAD_FILE',
    modalComponent: lazyView(() => import('./modal/FileModal.tsx'), 'FileModal'),
    estimateHeight,
    tools: { selected, editing: selected, editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION },
  });
}
