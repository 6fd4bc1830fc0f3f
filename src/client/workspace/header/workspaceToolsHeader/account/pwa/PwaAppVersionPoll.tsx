import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { validateAppVersion } from '#client/utils/versionService.ts';
import { versionUpdateAvailable } from '#client/version/versionActions.ts';
import { getCurrentAppVersion, isUpdateAvailableSelector } from '#client/version/versionSelector.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';

const POLL_INTERVAL = 30 * MINUTE;

/** Asks until the service knows a newer page. Idle in the desktop application, whose store has no page version. */
export function AppVersionPoll() {
  const dispatch = useAppDispatch();
  const version = useAppSelector(getCurrentAppVersion);
  const isUpdateAvailable = useAppSelector(isUpdateAvailableSelector);

  useEffect(() => {
    if (!version || isUpdateAvailable) return;
    const timer = setInterval(async () => {
      const answer = await validateAppVersion(version).catch(() => undefined);
      if (answer && !answer.upToDate) dispatch(versionUpdateAvailable(answer));
    }, POLL_INTERVAL);
    return () => clearInterval(timer);
  }, [dispatch, version, isUpdateAvailable]);

  return null;
}
