import type { DraftEntityMutability, EditorState } from 'draft-js';
import type { BlockData } from '../customRichUtils/blocks.ts';

export type StyleChange = { styleCommand: string };
export type ColorStyleChange = { addedStyles?: string[]; removedStyles?: string[] };
export type EntityChange = { entityType: string; mutability: DraftEntityMutability; data: Record<string, unknown> };

/** The state is null when editing stops. */
export const editorStateChanged = (editorState: EditorState | null) =>
  ({ type: 'EDITOR_STATE_CHANGED', editorState }) as const;

export const editorStyleChange = (change: StyleChange) => ({ type: 'EDITOR_STYLE_CHANGE', ...change }) as const;

export const editorColorStyleChange = (change: ColorStyleChange) =>
  ({ type: 'EDITOR_COLOR_STYLE_CHANGE', ...change }) as const;

export const editorUpdateBlockMetadata = (metadata: BlockData) =>
  ({ type: 'EDITOR_BLOCK_METADATA_UPDATE', metadata }) as const;

export const editorEntityChange = (change: EntityChange) => ({ type: 'EDITOR_ENTITY_CHANGE', ...change }) as const;

export const editorEntityRemove = () => ({ type: 'EDITOR_ENTITY_REMOVE' }) as const;

export const setEditorContext = (contextKey: string, context: unknown) =>
  ({ type: 'EDITOR_CONTEXT_SET', contextKey, context }) as const;

export const removeEditorContext = (contextKey: string) => ({ type: 'EDITOR_CONTEXT_REMOVE', contextKey }) as const;

export type EditorAction = ReturnType<
  | typeof editorStateChanged
  | typeof editorStyleChange
  | typeof editorColorStyleChange
  | typeof editorUpdateBlockMetadata
  | typeof editorEntityChange
  | typeof editorEntityRemove
  | typeof setEditorContext
  | typeof removeEditorContext
>;
