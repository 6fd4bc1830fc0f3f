import { useEffect } from 'react';
import { reloadWhenServiceReturns } from '#client/offline/reloadWhenServiceReturns.ts';
import { TABLE_MAX_COLUMN_COUNT, TABLE_MAX_ROW_COUNT } from '#common/table/tableConstants.ts';
import { branchSingular, pluralise } from '#common/utils/stringUtil.ts';
import {
  AccountActions,
  ErrorActions,
  ErrorCode,
  type ErrorContentProps,
  SupportSection,
  TRY_AGAIN,
  useReportWhenShown,
} from './errorContentParts.tsx';
import { LostFiles } from './LostFiles.tsx';
import { RefusedEdits } from './RefusedEdits.tsx';

const LoadFailure = ({ text }: { text: string }) => (
  <>
    <h2>Something went wrong</h2>
    <p>{text}</p>
    <ErrorActions actions={[TRY_AGAIN]} />
    <SupportSection />
  </>
);

export function AppInitialisationErrorContent() {
  // The wait for the service goes on after the notice is closed: nothing else would start what lies under it.
  useEffect(() => void reloadWhenServiceReturns(), []);
  return <LoadFailure text="The application failed to load." />;
}

export const TimeoutErrorContent = () => (
  <LoadFailure text="For some reason it's taking an unusually long time to load your content. This often resolves itself after a few minutes — please try again soon." />
);

export const NoClientIdErrorContent = () => (
  <>
    <h2>Can't add anything yet</h2>
    <p>Quorvine hasn't reached the server since this page was opened. You can add to the board as soon as it has.</p>
  </>
);

export const DuplicationErrorContent = () => (
  <>
    <h2>The copy could not be completed</h2>
    <p>
      It may lack some or all of its contents. The original is unchanged: if this account has access to it, delete the
      copy and try again.
    </p>
  </>
);

export const PasteErrorContent = () => (
  <>
    <h2>Nothing was added to the board</h2>
    <p>What you pasted or dropped is still where it came from. Please try once more.</p>
  </>
);

export const FileInTextErrorContent = () => (
  <>
    <h2>A text holds no pictures or files</h2>
    <p>Leave the text, and paste it on the board.</p>
  </>
);

export const TableTooLargeErrorContent = () => (
  <>
    <h2>That is too much for a table</h2>
    <p>
      It became a note. A table can hold {TABLE_MAX_ROW_COUNT} rows and {TABLE_MAX_COLUMN_COUNT} columns: paste it in
      parts.
    </p>
  </>
);

export function UnknownErrorContent({ error }: ErrorContentProps) {
  useReportWhenShown(error);
  return (
    <>
      <h2>Something went wrong</h2>
      <p>We apologise for the inconvenience, the error has been logged and we'll try to resolve it soon.</p>
      <p>Please try again later.</p>
      <AccountActions />
      <SupportSection />
      <ErrorCode code={error?.code || error?.status} />
    </>
  );
}

export function AttachmentErrorContent(notice: ErrorContentProps) {
  const { attachmentErrors = [], lostFiles = [] } = notice;
  const count = attachmentErrors.length + lostFiles.length;
  return (
    <>
      <h2>
        Can't upload {branchSingular('this', 'these', count)}&nbsp;{pluralise('file', count)}
      </h2>
      {attachmentErrors.length > 0 && (
        <ul className="issues">
          {attachmentErrors.map((text, index) => (
            <li key={index}>{text}</li>
          ))}
        </ul>
      )}
      <LostFiles lostFiles={lostFiles} />
      <RefusedEdits {...notice} />
    </>
  );
}
