import type { ReactNode } from 'react';
import { getSignInProviderName } from '#common/auth/authConstants.ts';
import { SIGN_IN_PROVIDERS } from '#common/users/userConstants.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import './SocialSignInButtons.scss';

type SocialSignInButtonsProps = {
  verb: 'Log in' | 'Sign up';
  onChoose: (provider: string) => void;
  /** What came of the choice. */
  children?: ReactNode;
};

/** A letter in a ring: the companies' own signs are theirs. */
const ProviderMark = ({ name }: { name: string }) => (
  <svg viewBox="0 0 20 20" aria-hidden="true">
    <circle cx="10" cy="10" r="9.25" />
    <text x="10" y="14">
      {name[0]}
    </text>
  </svg>
);

export const SocialSignInButtons = ({ verb, onChoose, children }: SocialSignInButtonsProps) => (
  <section className="SocialSignInButtons">
    <div className="divider">or</div>
    {children}
    {Object.values(SIGN_IN_PROVIDERS).map((provider) => (
      <StyledButton
        key={provider}
        className={`SocialSignInButton Quorvine${getSignInProviderName(provider)}SignIn outlined`}
        onClick={() => onChoose(provider)}
      >
        <span className="logo-container">
          <ProviderMark name={getSignInProviderName(provider)} />
        </span>
        <span className="text">
          {verb} with {getSignInProviderName(provider)}
        </span>
      </StyledButton>
    ))}
  </section>
);
