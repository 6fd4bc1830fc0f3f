/*
 * Makes a DOM node a react-dnd target for files. On a drop, the files go to one of the upload
 * callbacks, and what it returns becomes part of the drop result.
 */
import { useDrop } from 'react-dnd';
import { NativeTypes } from 'react-dnd-html5-backend';

type FileDropOptions = {
  uploadFile?: (file: File, transactionId?: number) => unknown;
  /** Wins over `uploadFile`. */
  uploadMultipleFiles?: (files: File[], transactionId?: number) => unknown;
  transactionId?: number;
};

type FileDropItem = { files?: File[] };

function handleFileUploadDrop(
  { uploadFile, uploadMultipleFiles, transactionId }: FileDropOptions,
  monitor: { getItem(): FileDropItem | null },
) {
  const files = monitor.getItem()?.files;
  if (!files?.[0]) return undefined;
  // The promise is wrapped and not awaited, because react-dnd takes the drop result at once and
  // accepts only an object or undefined.
  if (uploadMultipleFiles) return { uploadPromise: uploadMultipleFiles(files, transactionId) };
  return uploadFile && { uploadPromise: uploadFile(files[0], transactionId) };
}

/** Takes files that are dragged in from outside. `connectFileDropTarget` is the target's ref. */
export function useFileDropTarget(options: FileDropOptions) {
  const [state, connect] = useDrop<FileDropItem, unknown, { fileCanDrop: boolean; fileIsHovered: boolean }>({
    accept: NativeTypes.FILE,
    drop: (_item, monitor) => handleFileUploadDrop(options, monitor),
    collect: (monitor) => ({ fileCanDrop: monitor.canDrop(), fileIsHovered: monitor.canDrop() && monitor.isOver() }),
  });
  // `void` hides what `connect` returns, since React may treat a ref callback's return value as a
  // cleanup.
  return { ...state, connectFileDropTarget: (node: HTMLElement | null) => void connect(node) };
}
