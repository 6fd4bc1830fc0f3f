import type { MaybeElement } from '../elements/elementModel.ts';
import { getFile } from '../elements/utils/elementPropertyUtils.ts';
import { isFile, isImage } from '../elements/utils/elementTypeUtils.ts';

/** Picks the elements that an export of a board's media includes. */
export const boardMediaFilter = (element: MaybeElement) =>
  isImage(element) || (isFile(element) && Boolean(getFile(element)));
