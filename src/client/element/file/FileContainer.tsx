import { type MouseEvent, useEffect } from 'react';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getFile } from '#common/elements/utils/elementPropertyUtils.ts';
import { FILE_MIN_WIDTH_GRID } from '#common/files/fileConstants.ts';
import { fileIsShowingFilePreview } from '#common/files/filePreviewUtils.ts';
import { ImageColorPaletteObserver } from '../../components/images/imageColorExtraction/ImageColorPaletteObserver.tsx';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getIsPresentationMode } from '../../workspace/presentation/presentationSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { forgetMediaPosition } from '../mediaPlayer/useMediaPlayer.ts';
import { useWidthResizing } from '../resizing/useWidthResizing.tsx';
import { File } from './File.tsx';
import { usePreviewWatch } from './usePreviewWatch.ts';

export function FileContainer(props: ElementContainerProps) {
  const { element, elementId } = props;
  const { dispatch, getState } = useAppStore();
  const { tempSize, resizeHandle } = useWidthResizing(props, FILE_MIN_WIDTH_GRID);
  usePreviewWatch(props);

  const showsMedia = fileIsShowingFilePreview(element);
  useEffect(() => {
    if (!showsMedia) forgetMediaPosition(elementId);
  }, [elementId, showsMedia]);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    // In a text that is being edited, a double click selects a word.
    const isInText = props.isEditing && (event.target as Element).closest('.Caption, .EditableTitle');
    const isPresented = getIsPresentationMode(getState()) && !isIconViewMode(element);
    if (isInText || isPresented || !getFile(element)) return;

    // The player on the board pauses: the modal has one of its own.
    event.currentTarget.querySelector<HTMLMediaElement>('audio, video')?.pause();
    dispatch(navigateToElement({ elementId }));
  }

  return (
    <>
      <ImageColorPaletteObserver element={element} />
      <File {...props} elementEvents={{ ...props.elementEvents, onDoubleClick: handleDoubleClick }} tempSize={tempSize}>
        {resizeHandle}
      </File>
    </>
  );
}
