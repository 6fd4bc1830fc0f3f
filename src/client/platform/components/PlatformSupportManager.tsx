import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useLocalStorage } from '../../utils/services/localStorage/localStorageHooks.ts';
import { isPlatformIframe } from '../platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platformSelector.ts';
import { shouldShowUnsupportedBrowserWarning } from '../utils/platformBrowserSupportUtils.ts';

const BROWSER_UNSUPPORTED_ACKNOWLEDGEMENT_KEY = 'unsupportedAcknowledgement';

const loadWarnings = () => import('./platformWarnings.tsx');
const StorageWarning = lazyView(loadWarnings, 'PlatformCookieFullScreenWarning');
const BrowserWarning = lazyView(loadWarnings, 'PlatformUnsupportedFullScreenWarning');

export function PlatformSupportManager() {
  const platformDetails = useAppSelector(getPlatformDetailsSelector);
  const [isAcknowledged, setIsAcknowledged] = useLocalStorage(BROWSER_UNSUPPORTED_ACKNOWLEDGEMENT_KEY, false);

  // Browsers deny storage to another site's frame. Its visitor is then a guest, who has nothing to save.
  if (!platformDetails.features.supportsLocalStorage)
    return isPlatformIframe(platformDetails) ? null : <StorageWarning />;
  if (isAcknowledged || !shouldShowUnsupportedBrowserWarning(platformDetails)) return null;
  return <BrowserWarning acknowledgeUnsupportedBrowser={() => setIsAcknowledged(true)} />;
}
