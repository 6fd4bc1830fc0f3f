import { registerCard } from '#common/cards/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { Card } from './Card.tsx';
import { CardContainer } from './CardContainer.tsx';
import { estimateCardHeight, isHeightRestricted } from './cardSizeUtil.ts';

export const registerCardViews = () =>
  registerCard({
    containerComponent: CardContainer,
    presentationalComponent: Card,
    mainEditorKey: ElementType.CARD_TYPE,
    creationTool: 'ELEMENT_CARD',
    earlyTyping: null,
    estimateHeight: estimateCardHeight,
    keepsBoxWhileEdited: isHeightRestricted,
    features: [ELEMENT_FEATURES.DOCUMENT, ELEMENT_FEATURES.DESCRIPTION, ELEMENT_FEATURES.TRANSPARENT],
    tooltip: isPlatformMac(platformSingleton) ? '⌃⌘N' : 'Ctrl+Alt+N',
    tools: {
      selected: [
        { ...TOOLBAR_TOOLS.COLOR, name: 'Card color' },
        TOOLBAR_TOOLS.REACTION,
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
      editing: TOOL_SETS.TEXT_EDITING_INLINE_AND_BLOCK,
    },
  });
