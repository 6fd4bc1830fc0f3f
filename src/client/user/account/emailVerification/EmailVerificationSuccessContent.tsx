import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { leaveVerificationResult } from './emailVerificationActions.ts';
import { VerificationIllustration } from './VerificationIllustration.tsx';
import './EmailVerificationModal.scss';

export function EmailVerificationSuccessContent() {
  const dispatch = useAppDispatch();
  return (
    <>
      <VerificationIllustration isVerified />
      <div className="heading">
        <h1>Email verified!</h1>
        <p>Your Quorvine account is set up and ready to use.</p>
      </div>
      <StyledButton className="primary full-width" onClick={() => dispatch(leaveVerificationResult())}>
        OK
      </StyledButton>
    </>
  );
}
