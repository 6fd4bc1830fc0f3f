import { difference } from 'es-toolkit';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';
import { quoteWords } from '../quoteWords.ts';
import type { ErrorContentProps } from './errorContentParts.tsx';

const MAX_NAMES = 5;

/** What has become of refused edits, beside texts and files. What is offered as a text needs no name too. */
export function RefusedEdits({ areStrokesKept, lostEdits = [], lostTexts = [] }: ErrorContentProps) {
  const untold = difference(
    lostEdits,
    lostTexts.map((text) => quoteWords(getEditorJsonText(text))),
  );
  const names = untold.slice(0, MAX_NAMES);
  const more = untold.length > MAX_NAMES ? [`${untold.length - MAX_NAMES} more`] : [];
  return (
    <>
      {areStrokesKept && (
        <p>
          What you drew is kept on this device. It comes back when you can draw here again. If the drawing or its board
          is full, erase something.
        </p>
      )}
      {names.length > 0 && <p>Your changes to {formatNameList([...names, ...more])} could not be saved.</p>}
    </>
  );
}
