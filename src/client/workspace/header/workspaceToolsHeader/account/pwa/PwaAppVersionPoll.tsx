import { useEffect } from 'react';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { validateAppVersion } from '../../../../../utils/versionService.ts';
import { versionUpdateAvailable } from '../../../../../version/versionActions.ts';
import { getCurrentAppVersion, isUpdateAvailableSelector } from '../../../../../version/versionSelector.ts';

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
