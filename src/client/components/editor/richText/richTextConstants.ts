/** The names by which the toolbar, the shortcuts and the editor store ask for a style. */
export const STYLE_COMMANDS = {
  BOLD: 'BOLD',
  ITALIC: 'ITALIC',
  UNDERLINE: 'UNDERLINE',
  STRIKETHROUGH: 'STRIKETHROUGH',
  CODE: 'CODE',
  HIGHLIGHT: 'HIGHLIGHT',
  UNSTYLED: 'unstyled',
  LARGE_HEADING: 'header-one',
  HEADING: 'header-two',
  SMALL_TEXT: 'small-text',
  BLOCKQUOTE: 'blockquote',
  CODE_BLOCK: 'code-block',
  LIST: 'unordered-list-item',
  ORDERED_LIST: 'ordered-list-item',
  CHECKLIST: 'checklist',
  HEADING_PREFIX: 'header',
  ALIGN_CENTER: 'ALIGN_CENTER',
} as const;

const { BOLD, ITALIC, UNDERLINE, STRIKETHROUGH, CODE, HIGHLIGHT } = STYLE_COMMANDS;
const INLINE_COMMANDS: readonly string[] = [BOLD, ITALIC, UNDERLINE, STRIKETHROUGH, CODE, HIGHLIGHT];

/** Every other command is taken for a block type. */
export const isInlineStyleCommand = (command: string) => INLINE_COMMANDS.includes(command);

export const ENTITIES = { LINK: 'LINK', CLIP: 'CLIP', MENTION: 'mention' } as const;

export const BLOCK_METADATA = {
  TEXT_ALIGN_CENTER: 'text-align-center',
  IGNORE_FOR_DELETE: 'ignore-for-delete',
  CHECKED: 'checked',
} as const;
