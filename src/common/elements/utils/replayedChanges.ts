import { mapValues, partition, pick } from 'es-toolkit';
import { isColorNaming } from '../../colorSwatches/isColorNaming.ts';
import { getTextBases, isMergedText, type TextBases } from '../../documentEditor/merge/textBases.ts';
import type { ContentKey, ElementContent, MaybeElement } from '../elementModel.ts';
import { getContentKeys } from './elementPropertyUtils.ts';
import { isColorSwatch } from './elementTypeUtils.ts';
import { isAsExpected, withFormatOf } from './expectedElement.ts';

type ReplayedChanges = {
  /** Fields that are still as the user has left them. */
  standing: ElementContent;
  /** Texts that others have gone on with, and from which they were made: in those only this user's words go back. */
  texts: ElementContent;
  textBases: TextBases;
};

/** A colour and the name that it was given go back together or not at all. */
const COLOR_NAMING_KEYS: ContentKey[] = ['color', 'caption'];

/**
 * What others have not overtaken of changes that say what they expect to find. The window asks this before it replays
 * an undo or redo, and the service once more, since the window may not have heard of everything.
 */
export function spareChanges(
  element: MaybeElement,
  changes: ElementContent,
  expected: ElementContent = {},
  writtenByOthers?: ReadonlySet<string>,
): ReplayedChanges {
  const isHeld = (key: ContentKey) =>
    isAsExpected(element, expected, key) && (!writtenByOthers?.has(key) || isMergedText(key, changes[key]));
  const isNaming = isColorSwatch(element) && isColorNaming(changes);
  if (isNaming && !COLOR_NAMING_KEYS.every(isHeld)) return { standing: {}, texts: {}, textBases: {} };

  const [standing, overtaken] = partition(getContentKeys(changes), isHeld);
  const texts = mapValues(pick(changes, overtaken), (text, key) => withFormatOf(expected[key], text)) as ElementContent;
  const textBases = getTextBases(texts, (key) => expected[key]) ?? {};
  return { standing: pick(changes, standing), texts: pick(texts, getContentKeys(textBases)), textBases };
}
