import { useCallback } from 'react';
import type { LiveTextProps } from '#client/components/documentEditor/elementTextTypes.ts';
import type { GetTextProps } from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { AppUndo } from '#client/components/documentEditor/extensions/taskExtensions.ts';
import { LiveText } from '#client/components/documentEditor/live/LiveText.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { CardClipper } from '../clipper/CardClipper.tsx';
import { UniversalCard } from '../universalCard/UniversalCard.ts';
import { attemptUniversalCardConversion } from '../universalCard/universalCardActions.ts';
import type { ConversionKind } from '../universalCard/universalCardText.ts';
import { useConversionOnLeaving } from '../universalCard/useConversionOnLeaving.ts';
import { getCardTiptapExtensions } from './cardTiptapExtensions.ts';

export function CardLiveEditor(props: LiveTextProps) {
  const { noteId, isEditing } = props;
  const dispatch = useAppDispatch();
  useConversionOnLeaving(noteId, isEditing);

  const getExtensions = useCallback(
    (getProps: GetTextProps) => {
      const convert = (kinds: readonly ConversionKind[]) =>
        !!noteId && dispatch(attemptUniversalCardConversion(noteId, kinds));
      const appUndo = AppUndo.configure({
        onUndo: () => dispatch(undoAction()),
        onRedo: () => dispatch(redoAction()),
        yieldsToEditor: true,
      });
      return [...getCardTiptapExtensions(getProps), UniversalCard.configure({ convert }), ...(noteId ? [appUndo] : [])];
    },
    [dispatch, noteId],
  );

  return (
    <LiveText {...props} getExtensions={getExtensions}>
      {(editor) => noteId && <CardClipper {...{ editor, noteId, isEditing }} />}
    </LiveText>
  );
}
