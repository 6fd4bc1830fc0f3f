import type { ElementLike } from '../elements/elementModel.ts';
import { getFile, getImage } from '../elements/utils/elementPropertyUtils.ts';
import { isImage } from '../elements/utils/elementTypeUtils.ts';

export const getMediaUrl = (element: ElementLike) =>
  isImage(element) ? (getImage(element)?.original ?? getImage(element)?.regular) : getFile(element)?.url;
