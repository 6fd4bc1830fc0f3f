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

const [INLINE, BLOCK] = ['INLINE', 'BLOCK'] as const;

/** Every other command is taken for a block type. */
export const STYLE_COMMAND_TYPES: Record<string, typeof INLINE | typeof BLOCK | undefined> = {
  [STYLE_COMMANDS.BOLD]: INLINE,
  [STYLE_COMMANDS.ITALIC]: INLINE,
  [STYLE_COMMANDS.UNDERLINE]: INLINE,
  [STYLE_COMMANDS.STRIKETHROUGH]: INLINE,
  [STYLE_COMMANDS.CODE]: INLINE,
  [STYLE_COMMANDS.HIGHLIGHT]: INLINE,
  [STYLE_COMMANDS.LARGE_HEADING]: BLOCK,
  [STYLE_COMMANDS.HEADING]: BLOCK,
  [STYLE_COMMANDS.SMALL_TEXT]: BLOCK,
  [STYLE_COMMANDS.BLOCKQUOTE]: BLOCK,
  [STYLE_COMMANDS.CODE_BLOCK]: BLOCK,
  [STYLE_COMMANDS.LIST]: BLOCK,
  [STYLE_COMMANDS.ORDERED_LIST]: BLOCK,
  [STYLE_COMMANDS.CHECKLIST]: BLOCK,
};

export const ENTITIES = { LINK: 'LINK', CLIP: 'CLIP', MENTION: 'mention' } as const;

export const BLOCK_METADATA = {
  TEXT_ALIGN_CENTER: 'text-align-center',
  IGNORE_FOR_DELETE: 'ignore-for-delete',
  CHECKED: 'checked',
} as const;
