import { formatNameList } from '#common/utils/stringUtil.ts';
import type { ErrorContentProps } from './errorContentParts.tsx';

const MAX_NAMES = 5;

/** What has become of refused edits, beside texts and files. */
export function RefusedEdits({ areStrokesKept, lostEdits = [] }: ErrorContentProps) {
  const names = lostEdits.slice(0, MAX_NAMES);
  const more = lostEdits.length > MAX_NAMES ? [`${lostEdits.length - MAX_NAMES} more`] : [];
  return (
    <>
      {areStrokesKept && <p>What you drew is kept on this device. It comes back when you can draw here again.</p>}
      {names.length > 0 && <p>Your changes to {formatNameList([...names, ...more])} could not be saved.</p>}
    </>
  );
}
