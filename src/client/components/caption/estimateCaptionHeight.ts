import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';

/** In grid units. */
const LINE_HEIGHT = 4;

/** The height of a caption whose element has not been drawn yet. */
export const estimateCaptionHeight = (element: MaybeElement) => (getShowCaption(element) ? LINE_HEIGHT : 0);
