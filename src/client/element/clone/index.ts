import { registerClone } from '#common/clone/index.ts';
import { isHeightRestricted } from '../card/cardSizeUtil.ts';
import { Clone } from './Clone.tsx';

export const registerCloneViews = () =>
  registerClone({
    containerComponent: Clone,
    presentationalComponent: Clone,
    keepsBoxWhileEdited: isHeightRestricted,
    showTool: false,
  });
