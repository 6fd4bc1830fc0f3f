// Outside the store, because a function can neither cross to the shell nor be cached.
const cancelFunctions = new Map<string, () => void>();

/** Has `cancel` called when the element is deleted or trashed. Call what it returns when the upload has ended. */
export function registerUpload(elementId: string, cancel: () => void) {
  cancelFunctions.set(elementId, cancel);
  return () => {
    if (cancelFunctions.get(elementId) === cancel) cancelFunctions.delete(elementId);
  };
}

export const hasRunningUploads = () => cancelFunctions.size > 0;

export function cancelUpload(elementId: string) {
  const cancel = cancelFunctions.get(elementId);
  cancelFunctions.delete(elementId);
  cancel?.();
}
