import { useAppSelector } from '../../store/storeHooks.ts';
import { useBodyClass } from '../../utils/react/useBodyClass.ts';
import {
  getApplicationTypeSelector,
  getBrowserEngineSelector,
  getIsTouchSelector,
  getPlatformTypeSelector,
  getQuorvineApplicationModeSelector,
} from '../platformSelector.ts';

export function usePlatformBodyClassManager() {
  useBodyClass(`browser-engine-${useAppSelector(getBrowserEngineSelector)}`);
  useBodyClass(`platform-${useAppSelector(getPlatformTypeSelector)}`);
  useBodyClass(`application-type-${useAppSelector(getApplicationTypeSelector)}`);
  useBodyClass(useAppSelector(getIsTouchSelector) ? 'touch-device' : 'not-touch-device');
  useBodyClass(`app-mode-${useAppSelector(getQuorvineApplicationModeSelector)}`);
}
