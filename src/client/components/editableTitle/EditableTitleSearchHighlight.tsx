import type { ReactNode } from 'react';

export const EditableTitleSearchHighlight = ({ children }: { children: ReactNode }) => (
  <span className="EditableTitleSearchHighlight highlight">{children}</span>
);
