/*
 * Shows the picture component in three states: loaded, missing, and as the preview of a file that
 * is picked or dropped. For the last, the file is read and its palette extracted, and the results
 * are kept in one state that feeds both the preview and the line of facts.
 */
import { useRef, useState } from 'react';
import { DndProvider } from 'react-dnd';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { Specimen } from '../../gallery/Specimen.tsx';
import { SAMPLE_IMAGE } from '../../gallery/samples.ts';
import { imageFileLoader } from '../../utils/services/image/imageFileLoader.ts';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { FileInput } from '../tools/files/FileInput.tsx';
import { useFileDropTarget } from '../tools/files/useFileDropTarget.ts';
import { getColorPaletteFromUrl } from './imageColorExtraction/getColorPaletteFromUrl.ts';
import { OptimisticImage } from './OptimisticImage.tsx';

function PickedImage() {
  // The button passes its click on to the file input through this ref, which opens the file
  // dialog.
  const inputRef = useRef<HTMLInputElement>(null);
  const [picked, setPicked] = useState<{ dataUri: string; facts: string }>();

  async function uploadFile(file: File) {
    const { imageDataUri, size, transparent } = await imageFileLoader(file);
    const colors = await getColorPaletteFromUrl(imageDataUri);
    // Set only after both steps are done, so the preview and its facts appear together.
    setPicked({
      dataUri: imageDataUri,
      facts: `${size.width} by ${size.height}, ${transparent ? 'transparent' : 'opaque'}, ${colors?.join(' ')}`,
    });
  }
  // Dropping and picking share the same function, so both lead to the same result.
  const { connectFileDropTarget, fileIsHovered } = useFileDropTarget({ uploadFile });

  return (
    <>
      <FileInput ref={inputRef} id="gallery" uploadFile={uploadFile} />
      <StyledButton
        ref={connectFileDropTarget}
        className={fileIsHovered ? 'primary' : 'secondary'}
        onClickFn={() => inputRef.current?.click()}
      >
        Choose or drop a picture
      </StyledButton>
      <OptimisticImage imageType="ELEMENT" widthPx={300} attachmentDetails={{ data: picked }} />
      <output>{picked?.facts}</output>
    </>
  );
}

/**
 * The missing picture gets 'data:,' as its regular address. It holds no bytes and can't be decoded
 * as an image, so it fails without a request to any server.
 */
export const Images = () => (
  <>
    <Specimen label="Loaded" stacked>
      <OptimisticImage imageType="ELEMENT" widthPx={300} imageDetails={SAMPLE_IMAGE} />
    </Specimen>
    <Specimen label="Missing" stacked>
      <OptimisticImage
        imageType="ELEMENT"
        widthPx={300}
        imageDetails={{ ...SAMPLE_IMAGE, regular: 'data:,' }}
        showBrokenIconOnError
      />
    </Specimen>
    <Specimen label="Preview and palette of a file" stacked>
      <DndProvider backend={HTML5Backend}>
        <PickedImage />
      </DndProvider>
    </Specimen>
  </>
);
