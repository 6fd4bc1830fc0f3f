import { lazyView } from '#client/routing/lazyView.tsx';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { fileGetMediaPlayerType } from '#common/files/filePreviewUtils.ts';
import type { ToolbarSelection, ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import { noSelectedElementsInIconViewMode } from '../toolbarToolConfigUtils.ts';

const TOGGLE = { height: TOOL_HEIGHT.SQUARE, appModeAvailability: ALL_APP_MODES, multiSelect: true } as const;

const loadPlayerOptionTools = () => import('../../components/selectionTools/attachmentTool/playerOptionTools.tsx');

const loadMediaTools = () => import('../../components/selectionTools/attachmentTool/mediaTools.tsx');

const allShowPlayers = ({ selectedElements }: ToolbarSelection) =>
  selectedElements.every((element) => Boolean(fileGetMediaPlayerType(element)) && !isIconViewMode(element));

export const MEDIA_TOOLS = {
  CAPTION: {
    ...TOGGLE,
    id: 'CAPTION',
    name: 'Caption',
    availabilityPredicate: ({ selectedElements }) => noSelectedElementsInIconViewMode(selectedElements),
    component: lazyView(() => import('../../components/selectionTools/captionTool/CaptionTool.tsx'), 'CaptionTool'),
  },
  TITLE: {
    ...TOGGLE,
    id: 'TITLE',
    name: 'Title',
    component: lazyView(() => import('../../components/selectionTools/titleTool/TitleTool.tsx'), 'TitleTool'),
  },
  MEDIA: {
    ...TOGGLE,
    id: 'MEDIA',
    name: 'Preview',
    component: lazyView(loadMediaTools, 'MediaTool'),
  },
  IMAGE_EDIT: {
    ...TOGGLE,
    multiSelect: false,
    id: 'IMAGE_EDIT',
    name: 'Crop',
    availabilityPredicate: ({ selectedElements }) => selectedElements.every((element) => Boolean(getImage(element))),
    component: lazyView(loadMediaTools, 'ImageEditTool'),
  },
  MEDIA_LOOP: {
    ...TOGGLE,
    id: 'MEDIA_LOOP',
    name: 'Loop',
    availabilityPredicate: allShowPlayers,
    component: lazyView(loadPlayerOptionTools, 'MediaLoopTool'),
  },
  MEDIA_AUTOPLAY: {
    ...TOGGLE,
    id: 'MEDIA_AUTOPLAY',
    name: 'Autoplay',
    availabilityPredicate: allShowPlayers,
    component: lazyView(loadPlayerOptionTools, 'MediaAutoplayTool'),
  },
} satisfies Record<string, ToolbarToolDefinition>;
