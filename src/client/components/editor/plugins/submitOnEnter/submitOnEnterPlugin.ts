import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

export const submitOnEnterPlugin: EditorPlugin = {
  handleReturn(event, _editorState, { getProps }) {
    if (event.shiftKey) return undefined;
    event.stopPropagation();
    getProps().submit?.();
    return HANDLER_RETURN_VALUES.handled;
  },
};
