import './VerificationIllustration.scss';

/** An envelope, with a clock or a tick on its corner. */
export const VerificationIllustration = ({ isVerified }: { isVerified?: boolean }) => (
  <svg
    className="VerificationIllustration illustration"
    viewBox="0 0 120 84"
    role="img"
    aria-label={isVerified ? 'Verification success' : 'verification required image'}
  >
    <rect className="envelope" x="16" y="8" width="88" height="60" rx="6" />
    <path className="fold" d="M19 12l41 31 41-31" />
    <circle className="badge" cx="100" cy="64" r="17" />
    <path className="sign" d={isVerified ? 'M93 64l5 5 9-10' : 'M100 56v8l5 4'} />
  </svg>
);
