import { hasAltModifier, hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

/** Command-Return saves and asks for the next note; Alt-Return only saves. */
export const quorvineShortcutsPlugin: EditorPlugin = {
  handleReturn(event, _editorState, { getProps }) {
    const { createNewCard, saveCurrentContent } = getProps();
    const wantsNewCard = createNewCard && (hasCommandModifier(event) || event.ctrlKey);
    if (!wantsNewCard && !hasAltModifier(event)) return undefined;
    saveCurrentContent();
    if (wantsNewCard) setTimeout(createNewCard);
    return HANDLER_RETURN_VALUES.handled;
  },
};
