import { useEffect, useRef } from 'react';
import { showTooltip } from '#client/components/tooltips/tooltipActions.ts';
import { selectIsPwa } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getIsUpdateReady } from '#client/version/electronUpdateSelector.ts';
import { isUpdateAvailableSelector } from '#client/version/versionSelector.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import './UpdateNotify.scss';

const TOOLTIP = {
  selector: '.AccountUtil',
  position: 'bottom',
  distance: 10,
  duration: 10 * SECOND,
  text: 'A new version of Quorvine is ready to install',
} as const;

const hasUpdateToInstall = (state: RootState) =>
  getIsUpdateReady(state) || (selectIsPwa(state) && Boolean(isUpdateAvailableSelector(state)));

/** A dot on the settings button of an installed application, and a tooltip when the dot appears. */
export function UpdateNotify() {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(hasUpdateToInstall);
  const isDesktopUpdate = useAppSelector(getIsUpdateReady);
  // A page may have learned of its update while it had no header. The desktop application tells it once.
  const wasReady = useRef(isDesktopUpdate);

  useEffect(() => {
    const id = isDesktopUpdate ? undefined : 'pwa-update';
    if (isReady && !wasReady.current) dispatch(showTooltip({ id, tooltip: TOOLTIP }));
    wasReady.current = isReady;
  }, [dispatch, isReady, isDesktopUpdate]);

  return (
    isReady && (
      <span className={`UpdateNotify ${isDesktopUpdate ? 'ElectronAppUpdateNotify' : 'PwaUpdateNotify'}`}>
        <span className="pulse" />
      </span>
    )
  );
}
