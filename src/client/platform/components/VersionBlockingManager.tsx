import { useEffect, useState } from 'react';
import { lazyView } from '../../routing/lazyView.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { checkVersionBlockedStatus } from '../../utils/versionService.ts';
import { getApplicationTypeSelector, selectAppVersion } from '../platformSelector.ts';

const VersionBlockingFullScreenPrompt = lazyView(
  () => import('./VersionBlockingFullScreenPrompt.tsx'),
  'VersionBlockingFullScreenPrompt',
);

/** Only the service's answer about this very version blocks it; a failed request changes nothing. */
export function VersionBlockingManager() {
  const appType = useAppSelector(getApplicationTypeSelector);
  const appVersion = useAppSelector(selectAppVersion);
  const [isBlocked, setIsBlocked] = useState(false);
  // Staff must be able to take back a rule that blocks their own version.
  const isInConsole = useAppSelector((state) => getLocationPathname(state).startsWith(ROUTE_PATHS.ADMIN));

  useEffect(() => {
    if (!appVersion) return;
    let isCurrent = true;
    checkVersionBlockedStatus(appVersion, appType).then(
      (answer) => isCurrent && setIsBlocked(answer),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [appType, appVersion]);

  return isBlocked && !isInConsole && <VersionBlockingFullScreenPrompt appType={appType} />;
}
