import { createContext } from 'react';

/** An arrow leaves a title only from its end. */
export type TitleLeaveKey = 'Enter' | 'Tab' | 'Shift-Tab' | 'Arrow';

export const TitleLeaveContext = createContext<((key: TitleLeaveKey) => void) | undefined>(undefined);
