import type { AdminElements } from '#common/api/adminApi.ts';
import { getStatusMarks, type StatusMark } from './getStatusMarks.ts';

const SYMBOLS: Record<StatusMark, string> = {
  Deleted: '\u274C',
  Orphaned: '\u2622\uFE0F',
  'Root board': '\u{1F331}',
  Trashed: '\u{1F5D1}',
  'Edit access': '\u2705',
  'Access denied': '\u26D4\uFE0F',
};

type StatusEntriesProps = { elements: AdminElements; elementId: string; userId: string };

export const StatusEntries = ({ elements, elementId, userId }: StatusEntriesProps) => (
  <span className="StatusEntries">
    {getStatusMarks(elements, elementId, userId).map((mark) => (
      <span key={mark} role="img" aria-label={mark} title={mark}>
        {SYMBOLS[mark]}
      </span>
    ))}
  </span>
);
