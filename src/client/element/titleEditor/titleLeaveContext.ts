import { createContext } from 'react';

export const TitleLeaveContext = createContext<(() => void) | undefined>(undefined);
