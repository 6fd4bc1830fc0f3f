import type { ReactNode } from 'react';

export const App = ({ children }: { children?: ReactNode }) => <div className="App">{children}</div>;
