import { useEffect, useEffectEvent, useRef } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { sheetConfig } from '../sheetConfig.ts';
import { getSheetsState } from '../sheetSelectors.ts';
import { isNotElementEditorSheet } from '../utils/sheetStateUtils.ts';
import type { SheetProps } from './useSheet.ts';

/** The sheet rises to its largest snap point when the keyboard would cover it, or another sheet its editor. */
export function useSheetObstructionHandler(props: SheetProps) {
  const { sheetId, sheetKey, snapPoints = [] } = props;
  const sheets = useAppSelector(getSheetsState);
  const others = Object.entries(sheets).flatMap(([key, sheet]) => (key === sheetKey ? [] : sheet));
  const hasOthers = others.length > 0;
  const hadOthers = useRef(hasOthers);

  const rise = useEffectEvent(() => {
    if (snapPoints.length > 0) props.dispatchUpdateActiveSnapPoint(Math.max(...snapPoints));
  });

  const isEditorCovered = sheetConfig[sheetId]?.containsElementEditor && others.every(isNotElementEditorSheet);
  useEffect(() => {
    if (hasOthers && !hadOthers.current && isEditorCovered) rise();
    hadOthers.current = hasOthers;
  }, [hasOthers, isEditorCovered]);

  useEffect(() => {
    const handleKeyboard = () => rise();
    window.addEventListener('keyboardWillShow', handleKeyboard);
    return () => window.removeEventListener('keyboardWillShow', handleKeyboard);
  }, []);
}
