import type { Editor } from '@tiptap/core';
import { useMemo } from 'react';
import { useTiptapActiveEditorSelector } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { useHasBlockEditorRange } from '#client/components/editor/store/activeBlockEditor.ts';
import { getCurrentlyEditingEditorKey } from '#client/element/editing/currentlyEditingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { getPermissionsAround } from '../../rootList/rootListSelector.ts';
import {
  editedOrSelectedElementIdsSelector,
  editedOrSelectedElementsSelector,
  selectedChildElementsSelector,
} from '../selector/toolbarSelector.ts';
import type { ToolbarSelection } from '../toolbarTypes.ts';

/** A caret in a link counts, because the tools for ranges change that, too. */
const hasTextRange = (editor?: Editor) =>
  !!editor && (!editor.state.selection.empty || editor.isActive(JsonMarkType.link));

/** The selection keeps its identity until one of its fields changes. */
export function useToolbarSelection(): ToolbarSelection {
  const selectedElementIds = useAppSelector(editedOrSelectedElementIdsSelector);
  const selectedElements = useAppSelector(editedOrSelectedElementsSelector);
  const selectedChildElements = useAppSelector(selectedChildElementsSelector);
  const currentUser = useAppSelector(getCurrentUser);
  const permissions = useAppSelector((state) => getPermissionsAround(state, selectedElements.first()));
  const editorKey = useAppSelector(getCurrentlyEditingEditorKey);
  const hasBlockRange = useHasBlockEditorRange();
  const hasEditorSelection = useTiptapActiveEditorSelector(hasTextRange) || hasBlockRange;

  return useMemo(
    () => ({
      selectedElementIds,
      selectedElements,
      selectedChildElements,
      currentUser,
      permissions,
      editorKey,
      hasEditorSelection,
    }),
    [
      selectedElementIds,
      selectedElements,
      selectedChildElements,
      currentUser,
      permissions,
      editorKey,
      hasEditorSelection,
    ],
  );
}
