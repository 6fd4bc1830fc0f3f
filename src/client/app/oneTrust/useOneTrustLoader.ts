import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { waitUntil } from '#common/utils/waiting.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { GUEST_USER_ID } from '../../user/currentUserConstants.ts';
import { getOneTrustSettings } from './oneTrustConfig.ts';
import { ONE_TRUST_STATUS, type OneTrustStatus } from './oneTrustConstants.ts';
import { kitGlobals, oneTrustLoaded } from './oneTrustUtils.ts';

async function loadKit({ id, url }: { id: string; url: string }): Promise<OneTrustStatus> {
  const script = Object.assign(document.createElement('script'), { src: url });
  script.dataset.domainScript = id;
  document.body.append(script);
  try {
    await waitUntil(oneTrustLoaded, { duration: MINUTE });
    return ONE_TRUST_STATUS.INITIALISED;
  } catch (error) {
    manuallyReportError({ errorMessage: 'OneTrust failed to load', error });
    return ONE_TRUST_STATUS.ERROR;
  }
}

type ConsentingUser = { isGuest?: boolean; userId?: string; userOTToken?: string };

/** Loads the consent service's script once, and tells it whenever the user changes. */
export function useOneTrustLoader({ isGuest, userId, userOTToken }: ConsentingUser): OneTrustStatus {
  const [status, setStatus] = useState<OneTrustStatus>(ONE_TRUST_STATUS.UNFETCHED);
  const hasStarted = useRef(false);

  const load = useEffectEvent((id?: string) => {
    const settings = getOneTrustSettings();
    if (!settings) return;

    const token = id && userOTToken;
    kitGlobals.OneTrust ??= {};
    kitGlobals.OneTrust.dataSubjectParams = token ? { id, token, isAnonymous: false } : {};
    if (status === ONE_TRUST_STATUS.INITIALISED) kitGlobals.OneTrust.syncConsentProfile?.(id, token, false);
    if (hasStarted.current) return;

    hasStarted.current = true;
    setStatus(ONE_TRUST_STATUS.FETCHING);
    void loadKit(settings).then(setStatus);
  });

  useEffect(() => {
    if (isGuest) load();
    else if (userId && userId !== GUEST_USER_ID) load(userId);
  }, [isGuest, userId]);

  return status;
}
