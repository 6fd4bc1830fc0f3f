import { buildAppRegisterOverlayUrl } from '#client/auth/registrationUtils.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { getLocationQuery } from '#client/routing/routingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { REGISTRATION_ENTRY_POINTS } from '#common/users/userConstants.ts';
import { DEFAULT_USER_INITIAL_EDUCATION, DEFAULT_USER_ONBOARDING } from '#common/users/userEducationConstants.ts';

export function SignUpToQuorvineButton() {
  const url = buildAppRegisterOverlayUrl({
    currentBoardId: useAppSelector(getCurrentBoardId),
    locationQuery: useAppSelector(getLocationQuery),
    registrationEntryPoint: REGISTRATION_ENTRY_POINTS.UTM_REGISTRATION,
    onboarding: DEFAULT_USER_ONBOARDING,
    initialEducation: DEFAULT_USER_INITIAL_EDUCATION,
  });

  return (
    <Link className="SignUpToQuorvineButton Button StyledButton primary" to={url}>
      Sign up for free
    </Link>
  );
}
