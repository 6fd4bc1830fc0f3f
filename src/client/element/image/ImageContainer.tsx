import type { MouseEvent } from 'react';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { ImageColorPaletteObserver } from '../../components/images/imageColorExtraction/ImageColorPaletteObserver.tsx';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getIsPresentationMode } from '../../workspace/presentation/presentationSelector.ts';
import { getAttachment } from '../attachments/attachmentsSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { Image } from './Image.tsx';
import { getHasImageToShow, getStandInFile } from './imageElementUtils.ts';
import { useImageResizing } from './useImageResizing.tsx';

export function ImageContainer(props: ElementContainerProps) {
  const { element, elementId } = props;
  const { dispatch, getState } = useAppStore();
  const image = getStandInFile(element) ? undefined : getImage(element);
  const { tempSize, tempMediaSize, resizeHandle } = useImageResizing(props);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    const isInCaption = (event.target as Element).closest('.Caption');
    const attachment = getAttachment(getState(), elementId);
    const hasPicture = !getStandInFile(element) && getHasImageToShow({ element, attachment });
    if (hasPicture && !isInCaption && !getIsPresentationMode(getState())) dispatch(navigateToElement({ elementId }));
  }

  return (
    <>
      {image && <ImageColorPaletteObserver element={element} />}
      <Image
        {...props}
        {...{ tempSize, tempMediaSize }}
        elementEvents={{ ...props.elementEvents, onDoubleClick: handleDoubleClick }}
      >
        {resizeHandle}
      </Image>
    </>
  );
}
