import { useEffect } from 'react';
import { ELEMENT_MIN_EDITABLE_WIDTH } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import {
  getCreator,
  getMediaType,
  getModifiedBy,
  getShowMedia,
  getUrl,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { ImageColorPaletteObserver } from '../../components/images/imageColorExtraction/ImageColorPaletteObserver.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { useWidthResizing } from '../resizing/useWidthResizing.tsx';
import { Link } from './Link.tsx';
import { fetchLinkPreview } from './linkActions.ts';
import { hasCurrentPreview } from './linkPreview.ts';

/** A map or a list of songs gets as high as it is dragged. A film keeps its proportions. */
const isFrameFree = (element: MaybeElement) => !!getShowMedia(element) && getMediaType(element) !== MEDIA_TYPES.VIDEO;

/** However a link got its address, the window of the person at work on it fetches the preview. */
function useLinkPreview({ element, elementId, permissions, isSingleSelected }: ElementContainerProps) {
  const dispatch = useAppDispatch();
  const isOwn = useAppSelector((state) => getCurrentUserId(state) === (getModifiedBy(element) ?? getCreator(element)));
  const isWanted = (isOwn || isSingleSelected) && canSave(permissions) && !hasCurrentPreview(element);
  const isConnected = useAppSelector(selectIsSocketConnected);
  const url = getUrl(element);

  useEffect(() => {
    if (url && isWanted) void dispatch(fetchLinkPreview(elementId, url, { isOwn }));
  }, [dispatch, elementId, url, isOwn, isWanted, isConnected]);
}

export function LinkContainer(props: ElementContainerProps) {
  const { tempSize, resizeHandle } = useWidthResizing(props, ELEMENT_MIN_EDITABLE_WIDTH, isFrameFree(props.element));
  useLinkPreview(props);

  return (
    <>
      <ImageColorPaletteObserver element={props.element} />
      <Link {...props} tempSize={tempSize}>
        {resizeHandle}
      </Link>
    </>
  );
}
