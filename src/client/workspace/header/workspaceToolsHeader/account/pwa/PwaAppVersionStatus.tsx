import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { refreshPage } from '#client/routing/pageLoad.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { isUpdateAvailableSelector } from '#client/version/versionSelector.ts';
import '#client/version/UpdateStatus.scss';

export function PwaAppVersionStatus() {
  return useAppSelector(isUpdateAvailableSelector) ? (
    <div className="version-status">
      <span className="indicator" />
      <LinkButton onClick={refreshPage}>Update available</LinkButton>
    </div>
  ) : (
    <div className="version-status">
      <span className="bullet" aria-hidden="true">
        ●
      </span>
      Up to date
    </div>
  );
}
