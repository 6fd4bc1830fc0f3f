import { unsavedRecords } from '#client/offline/unsaved/unsavedRecords.ts';

/** Answers the edits that the device would still have if the page, once hidden, never came back. */
export async function hidePage() {
  window.dispatchEvent(new Event('pagehide'));
  return (await unsavedRecords.list('draft ')).map(([, edit]) => edit);
}
