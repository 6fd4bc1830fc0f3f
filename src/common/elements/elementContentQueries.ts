import { getLineLabel, getLineLabelEnabled } from '../lines/linePropertyUtils.ts';
import type { KeyWith } from './contentFields.ts';
import type { MaybeElement } from './elementModel.ts';
import { getCaption, getShowCaption } from './utils/elementPropertyUtils.ts';

/** Plain or rich text, or nothing. */
export type TextReader = (element: MaybeElement) => unknown;
export type ContentTest = (element: MaybeElement) => boolean;

export const getShownCaption: TextReader = (element) => getShowCaption(element) && getCaption(element);

export type FieldWithWords = KeyWith<'holds', 'RICH_TEXT' | 'WORDS'>;

/** Each type says in its `searchedTexts` which of these it shows. */
type CommonField = 'title' | 'textContent' | 'caption';

/** The words in all other fields, as they are shown. Searches find them, and the trash keeps their elements. */
const OWN_WORDS: Record<Exclude<FieldWithWords, CommonField>, TextReader> = {
  lineLabel: (line) => getLineLabelEnabled(line) && getLineLabel(line),
  // It greets visitors, and says nothing of what the board is about.
  welcomeMessage: () => undefined,
};

export const readOwnWords = (element: MaybeElement) => Object.values(OWN_WORDS).map((read) => read(element));

export const always: ContentTest = () => true;
export const never: ContentTest = () => false;
