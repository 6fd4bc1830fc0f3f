import { createContext, useContext } from 'react';
import type { SheetProps } from './hooks/useSheet.ts';

export const SheetContext = createContext<SheetProps | undefined>(undefined);

export function useSheetContext() {
  const sheet = useContext(SheetContext);
  if (!sheet) throw new Error('The parts of a sheet belong inside <Sheet>');
  return sheet;
}
