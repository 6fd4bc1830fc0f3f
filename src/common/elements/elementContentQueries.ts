import type { MaybeElement } from './elementModel.ts';
import { getCaption, getShowCaption } from './utils/elementPropertyUtils.ts';

/** Plain or rich text, or nothing. */
export type TextReader = (element: MaybeElement) => unknown;
export type ContentTest = (element: MaybeElement) => boolean;

export const getShownCaption: TextReader = (element) => getShowCaption(element) && getCaption(element);

export const always: ContentTest = () => true;
export const never: ContentTest = () => false;
