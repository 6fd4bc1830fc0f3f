import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { closeAllPopupsIfRequired } from '#client/components/popupPanel/popupActions.ts';
import { isPlatformPhone, isPlatformTablet } from '#client/platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { switchToMobileMode } from '#client/utils/grid/gridActions.ts';

/** Shown on a phone or tablet that has the desktop layout. */
export function MobileSwitchCanvasView() {
  const dispatch = useAppDispatch();
  const platform = useAppSelector(getPlatformDetailsSelector);
  if (!isPlatformPhone(platform) && !isPlatformTablet(platform)) return null;

  function switchLayout() {
    dispatch(closeAllPopupsIfRequired());
    dispatch(switchToMobileMode());
  }

  return (
    <div className="MobileSwitchCanvasView">
      <LinkButton onClick={switchLayout}>Switch to mobile view</LinkButton>
    </div>
  );
}
