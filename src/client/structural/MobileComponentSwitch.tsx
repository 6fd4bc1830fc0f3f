import type { ComponentType } from 'react';
import { selectIsMobileAppMode, selectIsMobileOrTablet } from '../platform/platformSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';

const createSwitch =
  (selectIsMobile: (state: RootState) => boolean) =>
  <Props extends object>(DesktopView: ComponentType<Props>, MobileView: ComponentType<Props>) =>
    function LayoutSwitch(props: Props) {
      const View = useAppSelector(selectIsMobile) ? MobileView : DesktopView;
      return <View {...props} />;
    };

/** Give it the mobile view as a `lazyView`, so that the desktop layout never loads it. */
export const MobileComponentSwitch = createSwitch(selectIsMobileAppMode);

export const MobileAndTabletComponentSwitch = createSwitch(selectIsMobileOrTablet);
