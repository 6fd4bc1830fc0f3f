import { CARD_DEFAULT_HEIGHT_GRID_UNITS } from '#common/cards/cardConstants.ts';
import { registerClone } from '#common/clone/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isHeightRestricted } from '../card/cardSizeUtil.ts';
import { Clone } from './Clone.tsx';

export const registerCloneViews = () =>
  registerClone({
    containerComponent: Clone,
    presentationalComponent: Clone,
    estimateHeight: () => CARD_DEFAULT_HEIGHT_GRID_UNITS,
    mainEditorKey: ElementType.CLONE_TYPE,
    creationTool: null,
    earlyTyping: null,
    keepsBoxWhileEdited: isHeightRestricted,
    showTool: false,
  });
