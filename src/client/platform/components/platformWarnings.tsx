import { FullScreenErrorModal } from '../../components/modal/FullScreenErrorModal.tsx';
import { ModalActionsList } from '../../components/modal/ModalActionsList.tsx';
import './platformBlocker.scss';

const COOKIES_HELP_URL = 'https://en.wikipedia.org/wiki/HTTP_cookie#Browser_settings';
const BROWSER_DOWNLOAD_URL = 'https://www.google.com/chrome/';

export const PlatformCookieFullScreenWarning = () => (
  <FullScreenErrorModal className="platform-blocker">
    <h2>Sorry, you need to enable storage to use Quorvine</h2>
    <p className="explanation">
      Quorvine uses your browser's storage to save data while you're working, please enable it and try again.
    </p>
    <ModalActionsList actions={[{ text: 'Find out more', href: COOKIES_HELP_URL }]} />
  </FullScreenErrorModal>
);

export const PlatformUnsupportedFullScreenWarning = ({
  acknowledgeUnsupportedBrowser,
}: {
  acknowledgeUnsupportedBrowser: () => void;
}) => (
  <FullScreenErrorModal className="platform-blocker">
    <h2>Sorry, your browser isn't supported yet</h2>
    <p className="explanation">
      Your browser is missing some features required to run Quorvine.
      <br />
      We recommend upgrading your browser or installing a modern browser like Google Chrome.
    </p>
    <ModalActionsList
      actions={[
        { text: 'Install Google Chrome instead...', href: BROWSER_DOWNLOAD_URL },
        { text: 'Continue anyway', func: acknowledgeUnsupportedBrowser },
      ]}
    />
  </FullScreenErrorModal>
);
