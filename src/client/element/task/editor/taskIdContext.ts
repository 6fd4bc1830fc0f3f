import { createContext } from 'react';

export const TaskIdContext = createContext('');
