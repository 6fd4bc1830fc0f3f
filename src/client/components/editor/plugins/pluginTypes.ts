import type {
  ContentBlock,
  DraftDecorator,
  DraftHandleValue,
  DraftInlineStyle,
  DraftStyleMap,
  EditorState,
} from 'draft-js';
import type { CSSProperties, ElementType, KeyboardEvent, ReactNode, SyntheticEvent } from 'react';
import type { ConversionKind } from '#client/element/card/universalCard/universalCardText.ts';
import type { TitleLeaveKey } from '#client/element/titleEditor/titleLeaveContext.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

/** What the owner of a text tells the plugins. A plugin whose callback is missing only handles the key. */
export type EditorHostProps = {
  isEditable: boolean;
  isEditing: boolean;
  /** A search whose matches are marked. */
  filterQuery?: string;
  onEmptyBackspace?: (removal: { forward: boolean }) => void;
  /** Command-Enter was pressed, and the text is saved. */
  createNewCard?: () => void;
  onAppUndo?: () => void;
  onAppRedo?: () => void;
  /** Works on the stored text, and answers whether the note is being turned into another element. */
  convertNote?: (kinds: readonly ConversionKind[]) => boolean;
  /** What is being typed may make the note a to-do list. */
  onTickBoxBegun?: () => void;
  /** Told of every change of the text. */
  onActivity?: (isEmpty: boolean) => void;
  /** Hands the text over for sending. */
  submit?: () => void;
  /** Where the caret starts: an offset in the first block, or a point of the window. Without one, at the end. */
  takeStartCaret?: () => number | Point | undefined;
  /** Leaves a title, as a rule for what stands below it: the first cell of a table, the first to-do of a list. */
  leaveTitle?: (key: TitleLeaveKey) => void;
};

type EditorPluginProps = EditorHostProps & {
  /** Saves the editor's latest state, which includes one that was set a moment ago. */
  saveCurrentContent: (transactionId?: number) => void;
};

/** The last argument of every hook. One plugin serves many editors, and reaches the calling one through these. */
export type PluginFunctions = {
  getEditorState: () => EditorState;
  setEditorState: (editorState: EditorState) => void;
  getProps: () => EditorPluginProps;
};

/** A handler that answers nothing has not handled the input. */
type Handler<Args extends unknown[]> = (...args: [...Args, PluginFunctions]) => DraftHandleValue | undefined;

type BlockRenderer = { component: ElementType; props?: object; editable?: boolean };

/** Hooks are asked in the order of the plugin list, until one has handled the input. */
export type EditorPlugin = {
  /** A binding that prevents the event's default has taken the key, with or without a command. */
  keyBindingFn?: (event: KeyboardEvent, editor: PluginFunctions) => string | undefined;
  handleKeyCommand?: Handler<[command: string, editorState: EditorState]>;
  handleBeforeInput?: Handler<[text: string, editorState: EditorState]>;
  handleReturn?: Handler<[event: KeyboardEvent, editorState: EditorState]>;
  handlePastedText?: Handler<[text: string | undefined, html: string | undefined, editorState: EditorState]>;
  onContentChange?: (editorState: EditorState, editor: PluginFunctions) => void;
  /** The changed text has been handed over. */
  onSave?: (editor: PluginFunctions) => void;
  onBlur?: (event: SyntheticEvent, editor: PluginFunctions) => void;
  blockRendererFn?: (block: ContentBlock, editor: PluginFunctions) => BlockRenderer | undefined;
  /** Pasted markup gives only block types that are listed here. */
  blockRenderMap?: Record<string, { element: string; aliasedElements?: string[]; wrapper?: ReactNode }>;
  blockStyleFn?: (block: ContentBlock) => string | undefined;
  customStyleMap?: DraftStyleMap;
  customStyleFn?: (styles: DraftInlineStyle) => CSSProperties | null;
  /** A range that an earlier decorator has taken is refused to later ones. */
  decorators?: DraftDecorator[];
  /** These come before all static ones. */
  dynamicDecorators?: (props: Pick<EditorHostProps, 'filterQuery'>) => DraftDecorator[] | null;
};
