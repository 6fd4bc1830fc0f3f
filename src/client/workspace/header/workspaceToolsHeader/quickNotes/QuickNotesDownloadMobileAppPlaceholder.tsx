import { renderSVG } from 'uqr';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import './QuickNotesDownloadMobileAppPlaceholder.scss';

/** A phone that is led to such an address looks for Quorvine on itself. */
const OWN_MACHINE = /^(localhost|127\..*|\[::1\])$/;

const PhonePicture = () => (
  <svg className="phone" width="120" height="235" viewBox="0 0 120 235" aria-hidden>
    <rect className="case" x="1.5" y="1.5" width="117" height="232" rx="18" />
    <path className="speaker" d="M48 14h24" />
    <rect className="note" x="14" y="34" width="92" height="44" rx="4" />
    <rect className="note" x="14" y="88" width="92" height="62" rx="4" />
    <rect className="note" x="14" y="160" width="92" height="36" rx="4" />
    <path className="text" d="M24 49h60M24 63h40M24 103h66M24 119h72M24 135h34M24 178h52" />
    <path className="speaker" d="M44 219h32" />
  </svg>
);

const getPicture = (text: string) => `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { border: 2 }))}`;

/** Shown to whoever has never used Quorvine on a phone. */
export function QuickNotesDownloadMobileAppPlaceholder() {
  const address = new URL(ROUTE_PATHS.INSTALL, getClientConfig().urlBase ?? location.origin);
  return (
    <div className="QuickNotesDownloadMobileAppPlaceholder">
      <PhonePicture />
      <strong>Get the Quorvine mobile app</strong>
      <span>Available on iOS &amp; Android</span>
      <a href={address.href} target="_blank" rel="noopener noreferrer">
        {OWN_MACHINE.test(address.hostname) ? (
          'How to install it'
        ) : (
          <img src={getPicture(address.href)} width={80} height={80} alt="How to install it" />
        )}
      </a>
    </div>
  );
}
