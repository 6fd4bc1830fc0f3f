import { autoUpdateForcePoll, autoUpdateInstallUpdate } from '#common/electron/electronActions.ts';
import { AUTOUPDATE_STATE } from '#common/electron/electronConstants.ts';
import { LinkButton } from '../components/buttons/LinkButton.tsx';
import { ProgressBar } from '../components/loaders/ProgressBar.tsx';
import { Spinner } from '../components/loaders/Spinner.tsx';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { getAutoUpdateState, getUpdatePercent } from './electronUpdateSelector.ts';
import './UpdateStatus.scss';

function UpdateProgressDisplay() {
  const percent = useAppSelector(getUpdatePercent);
  return (
    <div className="UpdateProgressDisplay">
      <ProgressBar percentageComplete={percent} barbershop animate />
      {percent}%
    </div>
  );
}

const Bullet = ({ children }: { children: string }) => (
  <span className="bullet" aria-hidden="true">
    {children}
  </span>
);

export function ElectronUpdateStatus() {
  const dispatch = useAppDispatch();

  switch (useAppSelector(getAutoUpdateState)) {
    case AUTOUPDATE_STATE.CHECKING:
      return (
        <div className="UpdateStatus downloading">
          <Spinner strokeWeightMultiplier={2} />
        </div>
      );
    case AUTOUPDATE_STATE.DOWNLOADING:
      return (
        <div className="UpdateStatus downloading">
          <UpdateProgressDisplay />
        </div>
      );
    case AUTOUPDATE_STATE.READY:
      return (
        <div className="UpdateStatus ready">
          <Bullet>●</Bullet>
          <LinkButton onClick={() => dispatch(autoUpdateInstallUpdate())}>Install update</LinkButton>
        </div>
      );
    case AUTOUPDATE_STATE.ERROR:
      return (
        <div className="UpdateStatus error">
          <Bullet>▲</Bullet> Update failed
          <LinkButton onClick={() => dispatch(autoUpdateForcePoll())}>Retry</LinkButton>
        </div>
      );
    default:
      return (
        <div className="UpdateStatus up-to-date">
          <Bullet>●</Bullet> Up to date
        </div>
      );
  }
}
