import type { ReactNode } from 'react';

export const MentionEntity = ({ children }: { children?: ReactNode }) => (
  <span className="MentionEntity" spellCheck={false}>
    {children}
  </span>
);
