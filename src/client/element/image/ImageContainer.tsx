import type { MouseEvent } from 'react';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_MIN_WIDTH_GRID } from '#common/images/imageConstants.ts';
import { ImageColorPaletteObserver } from '../../components/images/imageColorExtraction/ImageColorPaletteObserver.tsx';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { useWidthResizing } from '../resizing/useWidthResizing.tsx';
import { Image } from './Image.tsx';

export function ImageContainer(props: ElementContainerProps) {
  const { element, elementId } = props;
  const dispatch = useAppDispatch();
  const { tempSize, resizeHandle } = useWidthResizing(props, IMAGE_MIN_WIDTH_GRID);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    if (getImage(element) && !(event.target as Element).closest('.Caption')) dispatch(navigateToElement({ elementId }));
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
