import { useId, useRef } from 'react';
import { FileInput } from '#client/components/tools/files/FileInput.tsx';
import { addFiles } from '#client/element/attachments/addFiles.ts';
import { getNativePlugin, type NativePlugins } from '#client/platform/nativePlugins.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { decodeBase64 } from '#client/utils/dataUriUtils.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

/** Answers nothing when the user gives up, which the camera reports as a failure. */
async function takePhoto(camera: NonNullable<NativePlugins['Camera']>) {
  const photo = await camera.getPhoto({ resultType: 'base64' }).catch(() => undefined);
  const bytes = photo?.base64String && decodeBase64(photo.base64String);
  if (!photo || !bytes) return undefined;
  return new File([bytes], `photo-${getCurrentTime()}.${photo.format}`, { type: `image/${photo.format}` });
}

/** Adds pictures to a board's list: from a native app's camera, else from the file chooser. `input` must be drawn. */
export function useImageChooser({ boardId, onChosen }: { boardId: string; onChosen?: () => void }) {
  const dispatch = useAppDispatch();
  const id = useId();
  const inputRef = useRef<HTMLInputElement>(null);

  function upload(files: File[]) {
    const location = buildListLocation({ listId: boardId });
    const creationSource = ElementCreationSource.MOBILE_UPLOAD;
    void dispatch(addFiles({ files, location, creationSource, isRevealed: true }));
    onChosen?.();
  }

  function choose() {
    const camera = getNativePlugin('Camera');
    if (camera) void takePhoto(camera).then((photo) => photo && upload([photo]));
    else inputRef.current?.click();
  }

  return { choose, input: <FileInput id={id} ref={inputRef} multiple uploadMultipleFiles={upload} /> };
}
