/*
 * Renders nothing: it only asks for the colours of an element's picture when that picture has no
 * palette yet.
 */
import { useEffect } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { buildImageUrl } from '#common/media/imageSizeUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { extractElementImageColors } from './imageColorActions.ts';

/** Stores the main colours of the element's picture in the element, once for each picture. */
export function ImageColorPaletteObserver({ element }: { element: ImQVElement }) {
  const dispatch = useAppDispatch();
  const id = getElementId(element);
  const image = getImage(element);
  // An empty palette counts as one too, so a picture without colours isn't read again. Once a
  // palette is stored the address becomes undefined, and the effect has nothing left to do.
  const url = prop('colors', image) ? undefined : buildImageUrl('regular', image);

  useEffect(() => {
    if (id && url) void dispatch(extractElementImageColors(id, url));
  }, [dispatch, id, url]);

  return null;
}
