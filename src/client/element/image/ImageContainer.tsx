import type { MouseEvent } from 'react';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_MIN_WIDTH_GRID } from '#common/images/imageConstants.ts';
import { ImageColorPaletteObserver } from '../../components/images/imageColorExtraction/ImageColorPaletteObserver.tsx';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getIsPresentationMode } from '../../workspace/presentation/presentationSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { useWidthResizing } from '../resizing/useWidthResizing.tsx';
import { Image } from './Image.tsx';
import { getNaturalWidth } from './imageElementUtils.ts';

export function ImageContainer(props: ElementContainerProps) {
  const { element, elementId } = props;
  const { dispatch, getState } = useAppStore();
  const image = getImage(element);
  const naturalWidth = image?.width && getNaturalWidth(image.width);
  const { tempSize, resizeHandle } = useWidthResizing(props, IMAGE_MIN_WIDTH_GRID, naturalWidth);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    const isInCaption = (event.target as Element).closest('.Caption');
    if (image && !isInCaption && !getIsPresentationMode(getState())) dispatch(navigateToElement({ elementId }));
  }

  return (
    <>
      <ImageColorPaletteObserver element={element} />
      <Image
        {...props}
        tempSize={tempSize}
        elementEvents={{ ...props.elementEvents, onDoubleClick: handleDoubleClick }}
      >
        {resizeHandle}
      </Image>
    </>
  );
}
