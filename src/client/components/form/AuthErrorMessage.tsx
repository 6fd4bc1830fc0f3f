import type { ReactNode } from 'react';
import { getRestrictedRegionHelpUrl, getStatusPageUrl } from '../../utils/linkConstants.ts';
import { PrimaryErrorMessage } from './FormPrimaryMessage.tsx';
import type { PrimaryError } from './formSubmissionExceptionHandler.ts';

const linkTo = (href: string, text: string) => (
  <a href={href} target="_blank" rel="noopener noreferrer">
    {text}
  </a>
);

function describeError({ isNetworkError, message, status, code }: PrimaryError): ReactNode {
  const statusPage = linkTo(getStatusPageUrl(), 'status page');
  if (isNetworkError) {
    return (
      <>
        We couldn't connect to the Quorvine servers.
        <br />
        Check the {statusPage}&nbsp;on our website for updates.
      </>
    );
  }
  if (!message || status === 500) {
    return (
      <>Sorry, something went wrong. Please try again or check the {statusPage} if you continue to have problems.</>
    );
  }
  if (code === 'EMBARGOED_IP') {
    return <>Your country or region is restricted {linkTo(getRestrictedRegionHelpUrl(), 'Find out more')}</>;
  }
  return message;
}

export function AuthErrorMessage({ primaryError, hide }: { primaryError?: PrimaryError | null; hide?: boolean }) {
  return primaryError ? <PrimaryErrorMessage show={!hide} message={describeError(primaryError)} /> : null;
}
