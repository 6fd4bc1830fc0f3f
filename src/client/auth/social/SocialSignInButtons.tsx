import { getSignInProviderName } from '#common/auth/authConstants.ts';
import { SIGN_IN_PROVIDERS } from '#common/users/userConstants.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import './SocialSignInButtons.scss';

type SocialSignInButtonsProps = { verb: 'Log in' | 'Sign up'; onChoose: (provider: string) => void };

export const SocialSignInButtons = ({ verb, onChoose }: SocialSignInButtonsProps) => (
  <section className="SocialSignInButtons">
    <div className="divider">or</div>
    {Object.values(SIGN_IN_PROVIDERS).map((provider) => (
      <StyledButton
        key={provider}
        className={`SocialSignInButton Quorvine${getSignInProviderName(provider)}SignIn outlined`}
        onClick={() => onChoose(provider)}
      >
        {verb} with {getSignInProviderName(provider)}
      </StyledButton>
    ))}
  </section>
);
