import { CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY } from '#common/boards/boardConstants.ts';
import { registerBoard } from '#common/boards/index.ts';
import { DEFAULT_ICON_VIEW_HEIGHT, DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { Board } from './Board.tsx';
import { BoardContainer } from './BoardContainer.tsx';

export const registerBoardViews = () =>
  registerBoard({
    containerComponent: BoardContainer,
    presentationalComponent: Board,
    estimateHeight: () => DEFAULT_ICON_VIEW_HEIGHT,
    mainEditorKey: ElementType.BOARD_TYPE,
    creationTool: 'ELEMENT_BOARD',
    earlyTyping: null,
    defaultWidth: DEFAULT_ICON_VIEW_WIDTH,
    tooltip: isPlatformMac(platformSingleton) ? '⌃⌘B' : 'Ctrl+Alt+B',
    tools: {
      selected: [TOOLBAR_TOOLS.COLOR, TOOLBAR_TOOLS.ICON, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT],
      [`editing_${CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY}`]: [TOOLBAR_TOOLS.META_HIDE_TOOLBAR],
    },
  });
