import { useEffect, useState } from 'react';
import { StyledButton } from '../components/buttons/StyledButton.tsx';
import { QuorvineLogo } from '../components/icons/QuorvineLogo.tsx';
import { navigateToRootWorkspace } from '../routing/navigationActions.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { askToInstall, getBeforeInstallEvent } from './installPrompt.ts';
import './InstallPage.scss';

const STEPS = [
  { instruction: 'Open Chrome or Edge', detail: 'Requires Chrome version 70+ or Edge version 79+' },
  {
    instruction: 'Click the install icon in the address bar',
    detail: "If the icon isn't visible, you'll need to update your browser",
  },
];

const AddressBarPicture = () => (
  <svg className="navbar-install-button-image" viewBox="0 0 320 72" role="img" aria-label="Nav bar PWA install button">
    <rect className="bar" y="16" width="320" height="40" rx="20" />
    <path className="address" d="M24 36h120" />
    <circle cx="280" cy="36" r="27" />
    <path d="M277 28h-7v14h20v-4m-14 8h8m1-19v9m-4-4 4 4 4-4" />
  </svg>
);

export function InstallPage() {
  const dispatch = useAppDispatch();
  const [installPrompt, setInstallPrompt] = useState(getBeforeInstallEvent);

  useEffect(() => {
    const titleBefore = document.title;
    const listening = new AbortController();
    const { signal } = listening;
    document.title = 'Install the Quorvine app';
    window.addEventListener('appinstalled', () => dispatch(navigateToRootWorkspace()), { signal });
    // As a rule the browser offers the installation only when the page has been there for a while.
    window.addEventListener('beforeinstallprompt', setInstallPrompt, { signal });
    return () => {
      document.title = titleBefore;
      listening.abort();
    };
  }, [dispatch]);

  function install() {
    askToInstall();
    setInstallPrompt(undefined);
  }

  return (
    <div className="InstallPage">
      <header className="marketing-container marketing-header marketing-content header-content">
        <a className="logo-container" href={getClientConfig().marketingUrl}>
          <QuorvineLogo className="Logo" size={36} animate={false} />
          <span className="quorvine-name">Quorvine</span>
        </a>
        <StyledButton className="login-button secondary no-hover" onClickFn={() => dispatch(navigateToRootWorkspace())}>
          Log in
        </StyledButton>
      </header>
      <main className="marketing-container install-content-container marketing-content install-content">
        <AddressBarPicture />
        <h1>How to install the Quorvine app</h1>
        {installPrompt?.prompt && (
          <StyledButton className="primary" onClickFn={install}>
            Install it now
          </StyledButton>
        )}
        <ol className="steps">
          {STEPS.map(({ instruction, detail }) => (
            <li key={instruction} className="step">
              <span className="step-instruction">{instruction}</span>
              <div className="step-detail">{detail}</div>
            </li>
          ))}
        </ol>
      </main>
    </div>
  );
}
