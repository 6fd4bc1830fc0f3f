import { omit } from 'es-toolkit';
import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { CheckboxInput } from '#client/components/form/fields/CheckboxInput.tsx';
import { Link } from '#client/routing/Link.tsx';
import { withQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { AUTH_FLOWS, getSignInProviderName } from '#common/auth/authConstants.ts';
import { SIGN_IN_PROVIDERS } from '#common/users/userConstants.ts';
import { startSocialSignIn } from '../../social/socialSignInActions.ts';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { TermsAgreement } from './TermsAgreement.tsx';

/** A sign-up through an outside service has no form of ours, so the terms are agreed to before it. */
export function RegisterTerms({ location, route }: AuthScreenProps) {
  const dispatch = useAppDispatch();
  const [hasAgreed, setHasAgreed] = useState(false);
  const provider = location.query[ROUTE_QUERY_KEYS.SIGN_UP_PROVIDER] ?? SIGN_IN_PROVIDERS.GOOGLE;
  const registerUrl = withQuery(ROUTE_PATHS.REGISTER, omit(location.query, [ROUTE_QUERY_KEYS.SIGN_UP_PROVIDER]));

  return (
    <AuthModal location={location} route={route} className="Register" heading={<h1>Sign up to Quorvine</h1>}>
      <CheckboxInput
        className="auth-checkbox"
        name="agreeToTerms"
        checked={hasAgreed}
        onChange={setHasAgreed}
        label={
          <label htmlFor="agreeToTerms">
            <TermsAgreement />
          </label>
        }
      />
      <StyledButton
        className="primary full-width"
        disabled={!hasAgreed}
        onClick={() => dispatch(startSocialSignIn(provider, AUTH_FLOWS.REGISTER))}
      >
        Continue with {getSignInProviderName(provider)}
      </StyledButton>
      <p className="other-way-in">
        <Link to={registerUrl}>Use an email address instead</Link>
      </p>
    </AuthModal>
  );
}
