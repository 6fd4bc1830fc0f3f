/*
 * Lets a picture be dropped on a zone, then shows it with its size and transparency. The drop hook
 * supplies the hover flag and the ref, and the loaded picture is kept in state.
 */
import { useState } from 'react';
import { DndProvider } from 'react-dnd';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { Specimen } from '#client/gallery/Specimen.tsx';
import { type ImageFileData, imageFileLoader } from '#client/utils/services/image/imageFileLoader.ts';
import { useFileDropTarget } from './useFileDropTarget.ts';

function DropZone() {
  const [image, setImage] = useState<ImageFileData>();
  const { fileIsHovered, connectFileDropTarget } = useFileDropTarget({
    uploadFile: (file) => imageFileLoader(file).then(setImage),
  });
  return (
    <div ref={connectFileDropTarget}>
      <p>{fileIsHovered ? 'Let go' : 'Drop a picture here'}</p>
      {image && <img src={image.imageDataUri} alt={image.file.name} height={80} />}
      {image && <p>{`${image.size.width} by ${image.size.height}, ${image.transparent ? 'transparent' : 'opaque'}`}</p>}
    </div>
  );
}

/**
 * The drop hook needs a `DndProvider` above the component that calls it, which is why `DropZone`
 * is a component of its own.
 */
export const FileDrop = () => (
  <Specimen label="File drop">
    <DndProvider backend={HTML5Backend}>
      <DropZone />
    </DndProvider>
  </Specimen>
);
