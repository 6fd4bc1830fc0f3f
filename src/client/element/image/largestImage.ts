import { createContext } from 'react';

/** True where images are drawn from their largest copy, and not from the one that suits their width on the board. */
export const LargestImageContext = createContext(false);
