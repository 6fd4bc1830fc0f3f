import { noop } from 'es-toolkit';
import type { KeptUpload } from './keepUpload.ts';

type Upload = {
  key: string;
  elementId: string;
  /** Whether the file's place is still there for it. */
  isAwaited: () => boolean;
  /** The file's record on this device. */
  kept?: KeptUpload;
  /** Called as long as the place is gone, in case that there is another one for the file. */
  passOn?: () => void;
  /** Breaks off the present attempt. */
  stop?: () => void;
  /** Begins the next attempt, or with false ends the upload. */
  goOn?: (isAwaited: boolean) => void;
  /** How it has ended before its time: its place is gone for good, or its owner has signed out. */
  end?: 'lost' | 'left';
};

// The uploads are kept outside the store, because a function can neither cross to the shell nor be cached.
const uploads = new Set<Upload>();

export const hasRunningUploads = () => uploads.size > 0;

/** Stops what nobody waits for any more, and takes it up again once somebody does. */
export function reviewUploads() {
  for (const { isAwaited, stop, goOn, passOn } of uploads) {
    if (isAwaited()) {
      goOn?.(true);
    } else {
      stop?.();
      passOn?.();
    }
  }
}

function endUpload(upload: Upload) {
  uploads.delete(upload);
  upload.stop?.();
  upload.goOn?.(false);
}

/**
 * For elements that the service does not have, or no longer shows to this user, before they leave the store. What was taken
 * away may still return.
 */
export function giveUpUploads(elementIds: readonly string[]) {
  for (const upload of uploads) {
    if (upload.goOn || !elementIds.includes(upload.elementId) || !upload.isAwaited()) continue;
    upload.end = 'lost';
    endUpload(upload);
  }
}

/** For a user who signs out. What lies on this device goes on when they are back. */
export function leaveUploads() {
  for (const upload of uploads) {
    upload.end = 'left';
    upload.kept?.release();
    uploads.delete(upload);
    upload.stop?.();
  }
}

/** Registers an upload. Of two files for one place the later wins, however long the first takes. */
export function registerUpload(upload: Pick<Upload, 'key' | 'elementId' | 'isAwaited' | 'kept' | 'passOn'>) {
  for (const earlier of uploads) if (earlier.key === upload.key && earlier.isAwaited()) endUpload(earlier);
  const own: Upload = { ...upload };
  uploads.add(own);

  return {
    /** Answers false when the upload has ended before its time. */
    async waitUntilAwaited() {
      if (own.end === 'left') return new Promise<never>(noop);
      if (!uploads.has(own) || own.isAwaited()) return uploads.has(own);
      own.kept?.noteTakenBack(true);
      const isAwaited = await new Promise<boolean>((resolve) => {
        own.goOn = resolve;
      });
      own.goOn = undefined;
      if (isAwaited) own.kept?.noteTakenBack(false);
      return isAwaited;
    },
    setStop(stop: Upload['stop']) {
      own.stop = stop;
    },
    /** The element is gone although nobody here has taken it away. */
    isLost: () => own.end === 'lost',
    end: () => void uploads.delete(own),
  };
}
