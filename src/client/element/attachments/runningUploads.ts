type Upload = {
  key: string;
  /** Whether the file's place is still there for it. */
  isAwaited: () => boolean;
  /** Breaks off the present attempt. */
  stop?: () => void;
  /** Begins the next attempt, or with false ends the upload. */
  goOn?: (isAwaited: boolean) => void;
};

// The uploads are kept outside the store, because a function can neither cross to the shell nor be cached.
const uploads = new Set<Upload>();

export const hasRunningUploads = () => uploads.size > 0;

/** Stops what nobody waits for any more, and takes it up again once somebody does. */
export function reviewUploads() {
  for (const { isAwaited, stop, goOn } of uploads) {
    if (isAwaited()) goOn?.(true);
    else stop?.();
  }
}

/** Registers an upload. Of two files for one place the later wins, however long the first takes. */
export function registerUpload(key: string, isAwaited: Upload['isAwaited']) {
  for (const earlier of uploads) {
    if (earlier.key !== key || !earlier.isAwaited()) continue;
    uploads.delete(earlier);
    earlier.stop?.();
    earlier.goOn?.(false);
  }
  const upload: Upload = { key, isAwaited };
  uploads.add(upload);

  return {
    /** Answers false when another upload has taken its place. */
    waitUntilAwaited() {
      if (!uploads.has(upload) || isAwaited()) return uploads.has(upload);
      return new Promise<boolean>((resolve) => {
        upload.goOn = resolve;
      });
    },
    setStop(stop: Upload['stop']) {
      upload.stop = stop;
    },
    end: () => void uploads.delete(upload),
  };
}
