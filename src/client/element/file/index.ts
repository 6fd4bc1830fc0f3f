import type { MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getFile, getImage, getShowMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { getMimeTypeSupportsMediaPlayer } from '#common/files/fileTypeUtils.ts';
import { registerFile } from '#common/files/index.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';

/** The height in grid units, as the style sheet sets it. */
export const DETAILS_HEIGHT = 6.5;
const CONTROLS_HEIGHT = 4;

function estimateHeight(element: MaybeElement, width: number) {
  if (getShowMedia(element) === false) return DETAILS_HEIGHT;
  const image = getImage(element);
  if (image?.width && image.height) return DETAILS_HEIGHT + (width * image.height) / image.width;
  const playerType = getMimeTypeSupportsMediaPlayer(getFile(element)?.mime);
  const filmHeight = playerType === FileType.VIDEO ? (width * 9) / 16 : 0;
  return DETAILS_HEIGHT + (playerType ? filmHeight + CONTROLS_HEIGHT : 0);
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
    earlyTyping: null,
    modalComponent: lazyView(() => import('./modal/FileModal.tsx'), 'FileModal'),
    estimateHeight,
    tools: { selected, editing: selected, editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION },
  });
}
