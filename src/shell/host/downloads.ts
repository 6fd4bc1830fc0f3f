import { basename, dirname } from 'node:path';
import { ignoreFailure, type Pipe } from '#chromium/pipe.ts';
import type { WindowLine } from './windowLine.ts';

type Progress = { state: 'inProgress' | 'completed' | 'canceled'; filePath?: string };

const describeSaved = (file?: string) =>
  file ? `${basename(file)} was saved in ${basename(dirname(file))}.` : 'The file was saved in your downloads.';

/** The browser saves a download, but an application window has no place in which it would say so. */
export function announceDownloads(pipe: Pipe, line: WindowLine) {
  pipe.on<Progress>('Browser.downloadProgress', ({ state, filePath }) => {
    if (state === 'completed') line.post({ notice: describeSaved(filePath) });
    else if (state === 'canceled') line.post({ notice: 'The download failed.' });
  });
  // Any other behaviour would overwrite a file of the same name.
  pipe.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true }).catch(ignoreFailure);
}
