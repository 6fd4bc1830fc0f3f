import { isHashHistoryPlatform } from '#client/platform/platformDetailsUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { loadPageAtPath } from '#client/routing/pageLoad.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import {
  BOARD_IS_FULL,
  ErrorActions,
  type ErrorContentProps,
  SupportSection,
  TRY_AGAIN,
  useReportWhenShown,
} from './errorContentParts.tsx';
import { RefusedEdits } from './RefusedEdits.tsx';

function SaveFailure(notice: ErrorContentProps) {
  useReportWhenShown(notice.error);
  return (
    <>
      <h2>Save failure</h2>
      <p>Something went wrong when saving.</p>
      <RefusedEdits {...notice} />
      <ErrorActions actions={[TRY_AGAIN]} />
      <SupportSection />
    </>
  );
}

export const SocketActionErrorContent = (notice: ErrorContentProps) =>
  notice.areStrokesKept ? (
    <>
      <h2>You can't draw here any more</h2>
      <RefusedEdits {...notice} />
    </>
  ) : (
    <SaveFailure {...notice} />
  );

export const BoardFullErrorContent = () => (
  <>
    <h2>Your last change could not be saved</h2>
    <p>{BOARD_IS_FULL}</p>
  </>
);

/** Offers no way to reload: the browser's copy of the changes may lie on the same full disk. */
export function SocketStorageErrorContent({ error }: ErrorContentProps) {
  useReportWhenShown(error);
  return (
    <>
      <h2>No room to save</h2>
      <p>
        Quorvine cannot write to its disk, which may be full. Keep this window open: your changes are saved as soon as
        there is room.
      </p>
    </>
  );
}

export function SocketClocksErrorContent({ error }: ErrorContentProps) {
  useReportWhenShown(error);
  return (
    <>
      <h2>Not saved yet</h2>
      <p>{error?.message} Your changes are kept on this device until they agree.</p>
    </>
  );
}

export function SocketActionLimitExceededErrorContent({ error }: ErrorContentProps) {
  const homeBoardId = useAppSelector(getCurrentUserRootBoardId);
  const prefix = isHashHistoryPlatform(platformSingleton) ? '#' : '';
  const loadHome = { text: 'Load home board', func: () => loadPageAtPath(`${prefix}/${homeBoardId}`) };
  useReportWhenShown(error);

  return (
    <>
      <h2>Quorvine connection lost</h2>
      <p>Quorvine has lost connection with the server and must be reloaded to continue working.</p>
      <ErrorActions actions={homeBoardId ? [TRY_AGAIN, loadHome] : [TRY_AGAIN]} />
      <SupportSection />
    </>
  );
}

export const SocketNoChannelsErrorContent = () => (
  <>
    <h2>Sync error [DEBUG ONLY]</h2>
    <p>An action was unable to sync as no channels were found</p>
    <div className="section">
      <p>This error should only get shown in debug environments.</p>
      <p>Open up the developer console to inspect the action details that caused this error.</p>
    </div>
  </>
);
