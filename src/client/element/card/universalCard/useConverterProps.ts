import type { EditorHostProps } from '#client/components/editor/plugins/pluginTypes.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { attemptUniversalCardConversion } from './universalCardActions.ts';
import { useConversionOnLeaving } from './useConversionOnLeaving.ts';

/** What lets the block editor turn a note into another element. A text that is no note's gets nothing. */
export function useConverterProps(
  noteId: string | undefined,
  isEditing: boolean,
): Pick<EditorHostProps, 'convertNote' | 'onTickBoxBegun'> {
  const dispatch = useAppDispatch();
  useConversionOnLeaving(noteId, isEditing);
  if (!noteId) return {};
  return {
    convertNote: (kinds) => dispatch(attemptUniversalCardConversion(noteId, kinds)),
    onTickBoxBegun: getElementTypeDefinition(ElementType.TASK_LIST_TYPE)?.preloadEditing,
  };
}
