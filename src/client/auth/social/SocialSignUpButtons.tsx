import { useState } from 'react';
import { getSignInProviderName, OAUTH_ERROR } from '#common/auth/authConstants.ts';
import { AuthErrorMessage } from '../../components/form/AuthErrorMessage.tsx';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { SocialSignInButtons } from './SocialSignInButtons.tsx';
import { getSocialOauthError } from './socialOauthError.ts';

/** Says at once where no outside service is set up: nobody is to agree to terms for a way that is closed. */
export function SocialSignUpButtons({ onChoose }: { onChoose: (provider: string) => void }) {
  const [refused, setRefused] = useState<string>();
  const isClosed = getClientConfig().disableThirdPartyResources;
  const failure = { error: OAUTH_ERROR.UNAVAILABLE, provider: getSignInProviderName(refused) };

  return (
    <SocialSignInButtons verb="Sign up" onChoose={isClosed ? setRefused : onChoose}>
      {refused && <AuthErrorMessage primaryError={getSocialOauthError(failure)} />}
    </SocialSignInButtons>
  );
}
