import { useEffect } from 'react';
import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { OutboxHint } from '#client/components/emailVerification/OutboxHint.tsx';
import { ResendVerificationLine } from '#client/components/emailVerification/ResendVerificationLine.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserEmail, getCurrentUserNewEmail, isCurrentUserEmailVerified } from '../../currentUserSelector.ts';
import { VerificationIllustration } from './VerificationIllustration.tsx';
import './EmailVerificationRequiredContent.scss';

export function EmailVerificationRequiredContent({ close }: { close?: () => void }) {
  const email = useAppSelector(getCurrentUserEmail);
  const newEmail = useAppSelector(getCurrentUserNewEmail);
  const isVerified = useAppSelector(isCurrentUserEmailVerified);
  useEffect(() => sendAmplitudeEvent({ eventType: 'Received email verification warning' }), []);

  return isVerified && !newEmail ? (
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
      <p className="explanation">
        {newEmail
          ? `Your account keeps ${email} until the new address is verified.`
          : "You'll need to verify your email before inviting people to share this board."}
      </p>
      <p className="message">
        We sent a verification email to <span className="email">{newEmail ?? email}</span>.
      </p>
      <OutboxHint />
      <ResendVerificationLine />
    </div>
  );
}
