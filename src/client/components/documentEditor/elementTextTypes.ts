import type { Ref, RefObject } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import type { RichTextKey } from '#common/elements/elementConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export type SaveContent = (content: RichText, transactionId?: number) => void;

/** A point counts for the line beside it. Words marked to there begin at `markedFrom`. "last": where the text was left. */
export type StartCaret = (Point & { markedFrom?: Point | 'start' }) | 'last';

export type TextKind = 'rich' | 'caption' | 'comment' | 'title' | 'task';

/** The content field that holds a text. */
export type TextPlace = { elementId: string; field: RichTextKey | 'title' };

/** What the view of an element tells its text. */
export type TextProps = {
  /** Decides what the block editor can do. Notes and documents are rich, which is the default. */
  kind?: TextKind;
  /** Whether the user may change the text. */
  isEditable: boolean;
  /** Whether the application is editing this very text. */
  isEditing: boolean;
  saveContent: SaveContent;
  /** Given for the text of an element, of which a draft is kept. */
  place?: TextPlace;
  placeholder?: string;
  /** A search whose matches are marked. */
  searchQuery?: string;
  /** Gets the node that holds the text. That is another node while there is an editor. */
  editorRef?: Ref<HTMLDivElement>;
  /** Backspace or Delete was pressed in the empty text. */
  onEmptyBackspace?: () => void;
  /** Command-Enter was pressed, and the text is saved. */
  onCommandEnter?: () => void;
  /** Given for a note on a board. Its text can be clipped, and can turn it into another element. */
  noteId?: string;
  /** Saves what was typed before there was an editor, where each line is a text of its own. */
  saveTypedLines?: (typed: string) => void;
  /** Given for a text that is sent, as a comment is. */
  onSubmit?: (content: RichText) => void;
  /** Told of every change of a text that is sent. */
  onActivity?: (isEmpty: boolean) => void;
};

export type LiveTextProps = TextProps & {
  /** The text as it is stored. */
  textContent: unknown;
  content: JsonContent;
  /** Where the caret stands when editing starts; at the end without it. The editor takes it out. */
  startCaret: RefObject<StartCaret | null>;
};
