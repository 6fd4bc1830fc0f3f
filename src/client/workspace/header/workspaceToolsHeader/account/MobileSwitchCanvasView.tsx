import { LinkButton } from '../../../../components/buttons/LinkButton.tsx';
import { closeAllPopupsIfRequired } from '../../../../components/popupPanel/popupActions.ts';
import { isPlatformPhone, isPlatformTablet } from '../../../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { switchToMobileMode } from '../../../../utils/grid/gridActions.ts';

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
