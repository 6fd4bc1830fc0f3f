import { useAppSelector } from '../../store/storeHooks.ts';
import { useBodyClass } from '../../utils/react/useBodyClass.ts';
import { getPlatformDetailsSelector } from '../platformSelector.ts';

export function usePlatformBodyClassManager() {
  const { browserEngine, type, appType, features, appMode } = useAppSelector(getPlatformDetailsSelector);
  useBodyClass(`browser-engine-${browserEngine}`);
  useBodyClass(`platform-${type}`);
  useBodyClass(`application-type-${appType}`);
  useBodyClass(features.isTouch ? 'touch-device' : 'not-touch-device');
  useBodyClass(`app-mode-${appMode}`);
}
