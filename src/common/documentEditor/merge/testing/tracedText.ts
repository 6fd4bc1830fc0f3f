import { convertSimpleStringToTiptapContent } from '../../conversion/convertSimpleString.ts';
import type { JsonContent } from '../../jsonContent.ts';
import { type OriginRun, withOrigin } from '../textOrigin.ts';

/** One line, of pieces that were each written in one go: the name of the writing, its words, and where it goes on. */
export function toTracedText(
  pieces: readonly (readonly [writing: string, text: string, start?: number])[],
): JsonContent {
  const written = pieces.filter(([, text]) => text);
  const runs = written.map(([writing, text, start = 0]): OriginRun => [writing, start, text.length]);
  return withOrigin(convertSimpleStringToTiptapContent(written.map(([, text]) => text).join('')), 'root', runs);
}
