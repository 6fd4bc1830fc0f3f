import type {
  VALID_QUORVINE_HIGHLIGHT_COLORS,
  VALID_QUORVINE_TEXT_COLORS,
} from '#common/documentEditor/jsonContent.ts';

type TextColor = (typeof VALID_QUORVINE_TEXT_COLORS)[number];
type HighlightColor = (typeof VALID_QUORVINE_HIGHLIGHT_COLORS)[number];

export type ToggledFormatName = 'bold' | 'italic' | 'strike' | 'bulletList' | 'orderedList' | 'center';
export type BlockStyleName = 'header-one' | 'header-two' | 'unstyled' | 'small-text' | 'code-block' | 'blockquote';

/** One kind of formatting, at the selection of the text that is being edited. */
export type TextFormat = { isActive: () => boolean; isEnabled?: () => boolean; apply: () => void };

/**
 * An empty address removes the link; without one it stays as it was. The selection goes back to where it was, but behind
 * the words that have got an address.
 */
export type FinishLinkEdit = (url?: string) => void;

/** What the text tools ask of an editor. Each of the two editors has one. */
export type TextFormatter = {
  /** Applying a toggled format to a selection that has it takes it away. */
  toggled: (name: ToggledFormatName) => TextFormat;
  blockStyle: (name: BlockStyleName) => TextFormat;
  /** A text has a colour or a highlight, never both. */
  textColor: (color: TextColor) => TextFormat;
  highlight: (color: HighlightColor) => TextFormat;
  noColor: () => TextFormat;
  /** The empty text where there is no link. */
  getLinkUrl: () => string;
  hasRange: () => boolean;
  /** Keeps the text to be linked visible while the focus is in the popup. */
  startLinkEdit: () => FinishLinkEdit;
};

export type GetTextFormat = (formatter: TextFormatter) => TextFormat;
