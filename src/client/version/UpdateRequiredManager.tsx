import { getIsElectronSelector } from '../components/electron/electronSelector.ts';
import { PopupId } from '../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../components/popupPanel/popupOpenSelector.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { useBooleanRatchet } from '../utils/react/useBooleanRatchet.ts';

const ElectronAppUpdateRequiredPopup = lazyView(
  () => import('./ElectronAppUpdateRequiredPopup.tsx'),
  'ElectronAppUpdateRequiredPopup',
);

const isPopupOpen = popupOpenSelector(PopupId.ELECTRON_UPDATE_REQUIRED);

/** The popup stays once the shell has opened it, whatever closes the store's popups. */
export function UpdateRequiredManager() {
  const isElectron = useAppSelector(getIsElectronSelector);
  const wasOpened = useBooleanRatchet(useAppSelector(isPopupOpen));
  return isElectron && wasOpened && <ElectronAppUpdateRequiredPopup />;
}
