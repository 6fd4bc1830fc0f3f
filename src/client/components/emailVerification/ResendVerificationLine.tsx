import { useState } from 'react';
import { CONTACT_SUPPORT_LINK } from '../../analytics/supportChat/contactSupportLink.ts';
import { resendVerificationEmail } from '../../user/emailVerificationService.ts';
import { describeFailure, getResponseStatusCode } from '../../utils/errorUtil.ts';
import { LinkButton } from '../buttons/LinkButton.tsx';
import { Icon } from '../icons/Icon.tsx';
import { Spinner } from '../loaders/Spinner.tsx';
import './ResendVerificationLine.scss';

const getFailureMessage = (error: unknown) =>
  getResponseStatusCode(error) === 429
    ? 'Please wait a while before sending the verification email again'
    : describeFailure(error, 'Something went wrong, try again later');

export function ResendVerificationLine() {
  const [stage, setStage] = useState<'ready' | 'sending' | 'sent'>('ready');
  const [errorMessage, setErrorMessage] = useState<string>();

  function resend() {
    setStage('sending');
    resendVerificationEmail().then(
      () => setStage('sent'),
      (error) => setErrorMessage(getFailureMessage(error)),
    );
  }

  if (errorMessage) {
    return (
      <p className="ResendVerificationLine error" role="alert">
        {errorMessage}&nbsp;or&nbsp;<a {...CONTACT_SUPPORT_LINK}>contact support</a>
      </p>
    );
  }
  return (
    <div className="ResendVerificationLine action-container" aria-live="polite">
      Didn't get the email?
      {stage === 'ready' && <LinkButton onClick={resend}>Send it again</LinkButton>}
      {stage === 'sending' && <Spinner />}
      {stage === 'sent' && (
        <>
          <Icon name="green-tick" /> Email sent
        </>
      )}
    </div>
  );
}
