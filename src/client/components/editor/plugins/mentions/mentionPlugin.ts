import { ENTITIES } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { findEntitiesOfType } from '../utils/findEntitiesOfType.ts';
import { handleWith } from '../utils/handleWith.ts';
import { MentionEntity } from './MentionEntity.tsx';
import { punctuateMention } from './mentionEdits.ts';

/** Draws stored mentions. New ones come from `BlockMentionSuggestions`, which stands beside the editor. */
export const mentionPlugin: EditorPlugin = {
  decorators: [{ strategy: findEntitiesOfType(ENTITIES.MENTION), component: MentionEntity }],
  handleBeforeInput: (text, editorState, editor) => handleWith(editor, punctuateMention(editorState, text)),
};
