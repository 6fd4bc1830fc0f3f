import { LinkButton } from '../../../../../components/buttons/LinkButton.tsx';
import { refreshPage } from '../../../../../routing/pageLoad.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { isUpdateAvailableSelector } from '../../../../../version/versionSelector.ts';
import '../../../../../version/UpdateStatus.scss';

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
