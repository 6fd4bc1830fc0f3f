import { useEffect, useState } from 'react';
import { sendAmplitudeEvent } from '../../../analytics/analyticsGateway.ts';
import { CONTACT_SUPPORT_LINK } from '../../../analytics/supportChat/contactSupportLink.ts';
import { OutboxHint } from '../../../auth/OutboxHint.tsx';
import { LinkButton } from '../../../components/buttons/LinkButton.tsx';
import { StyledButton } from '../../../components/buttons/StyledButton.tsx';
import { Icon } from '../../../components/icons/Icon.tsx';
import { Spinner } from '../../../components/loaders/Spinner.tsx';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { getResponseStatusCode } from '../../../utils/errorUtil.ts';
import { getCurrentUserEmail, isCurrentUserEmailVerified } from '../../currentUserSelector.ts';
import { resendVerificationEmail } from './emailVerificationService.ts';
import { VerificationIllustration } from './VerificationIllustration.tsx';
import './EmailVerificationRequiredContent.scss';

const getFailureMessage = (error: unknown) =>
  getResponseStatusCode(error) === 429
    ? 'Please wait a while before sending the verification email again'
    : 'Something went wrong, try again later';

function ResendLine() {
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
      <p className="error" role="alert">
        {errorMessage}&nbsp;or&nbsp;<a {...CONTACT_SUPPORT_LINK}>contact support</a>
      </p>
    );
  }
  return (
    <div className="action-container" aria-live="polite">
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

export function EmailVerificationRequiredContent({ close }: { close?: () => void }) {
  const email = useAppSelector(getCurrentUserEmail);
  useEffect(() => sendAmplitudeEvent({ eventType: 'Received email verification warning' }), []);

  return useAppSelector(isCurrentUserEmailVerified) ? (
    <div className="EmailVerificationRequiredContent success">
      <VerificationIllustration isVerified />
      <h2>Email verified!</h2>
      <p>Your Quorvine account is now set up and ready to use.</p>
      <StyledButton className="primary full-width" onClick={() => close?.()}>
        OK
      </StyledButton>
    </div>
  ) : (
    <div className="EmailVerificationRequiredContent">
      <VerificationIllustration />
      <h2>Please verify your email</h2>
      <p className="explanation">You'll need to verify your email before inviting people to share this board.</p>
      <p className="message">
        We sent a verification email to <span className="email">{email}</span>.
      </p>
      <OutboxHint />
      <ResendLine />
    </div>
  );
}
