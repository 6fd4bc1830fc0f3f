import { saveBlob } from '#client/element/attachments/downloadFile.ts';
import type { LostFile } from '#client/element/drafts/keepDraft.ts';
import { readKeptFile } from '#client/offline/unsaved/unsavedFiles.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { LinkButton } from '../../buttons/LinkButton.tsx';

async function download({ fileKey, filename }: LostFile) {
  const file = await readKeptFile(fileKey);
  if (file) saveBlob(file, filename);
}

/** Files that lie on this device until the notice is closed, for their owner to take away. */
export function LostFiles({ lostFiles = [] }: { lostFiles?: LostFile[] }) {
  if (lostFiles.length === 0) return null;
  return (
    <>
      <ul className="issues">
        {lostFiles.map((lost) => (
          <li key={lost.fileKey}>
            "{lost.filename}" failed to upload. <LinkButton onClickFn={() => download(lost)}>Download it</LinkButton>
          </li>
        ))}
      </ul>
      <p>Closing this removes the {pluralise('file', lostFiles.length)} from this device.</p>
    </>
  );
}
