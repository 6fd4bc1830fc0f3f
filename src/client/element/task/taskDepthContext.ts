import { createContext } from 'react';

/** The depth that the list gives to each of its rows. Not set for a to-do that is drawn by itself, as in the trash. */
export const TaskDepthContext = createContext<number | undefined>(undefined);
