import { createContext } from 'react';

/** True inside the copy of an element that a presentation shows enlarged in front of the board. */
export const EnlargedCopyContext = createContext(false);
