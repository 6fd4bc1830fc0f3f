import { REGISTRATION_AVENUES, REGISTRATION_ENTRY_POINTS } from '#common/users/userConstants.ts';
import {
  PUBLIC_BOARD_REGISTRATION_INITIAL_EDUCATION,
  PUBLIC_EDIT_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { type LocationQuery, withQuery } from '../routing/locationUtils.ts';
import { buildBoardUrl, ROUTE_PATHS } from '../routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';

type RegisterOverlayOptions = {
  registrationAvenue?: string;
  registrationEntryPoint?: string;
  onboarding?: string;
  initialEducation?: number;
  currentBoardId?: string | null;
  permissionId?: string;
  locationQuery?: LocationQuery;
};

/** The sign-up overlay's address, with all that the new account must remember of where it came from. */
export function buildAppRegisterOverlayUrl({
  registrationAvenue = REGISTRATION_AVENUES.BOARD_INVITE,
  registrationEntryPoint = REGISTRATION_ENTRY_POINTS.PUBLIC_EDIT_REGISTRATION,
  onboarding = PUBLIC_EDIT_REGISTRATION_ONBOARDING,
  initialEducation = PUBLIC_BOARD_REGISTRATION_INITIAL_EDUCATION,
  currentBoardId,
  locationQuery,
  permissionId = locationQuery?.[ROUTE_QUERY_KEYS.PERMISSION],
}: RegisterOverlayOptions) {
  const query = {
    ...locationQuery,
    [ROUTE_QUERY_KEYS.ONBOARDING_FLOW]: undefined,
    [ROUTE_QUERY_KEYS.INITIAL_EDUCATION]: initialEducation,
    [ROUTE_QUERY_KEYS.REGISTRATION_ENTRY_POINT]: registrationEntryPoint,
  };

  return withQuery(ROUTE_PATHS.APP_REGISTER, {
    ...query,
    ...(currentBoardId && {
      [ROUTE_QUERY_KEYS.FROM]: buildBoardUrl({ boardId: currentBoardId, permissionId, query }),
      [ROUTE_QUERY_KEYS.PUBLIC_BOARD_ID]: currentBoardId,
      [ROUTE_QUERY_KEYS.PERMISSION]: permissionId,
    }),
    [ROUTE_QUERY_KEYS.REGISTRATION_AVENUE]: registrationAvenue || undefined,
    [ROUTE_QUERY_KEYS.INITIAL_ONBOARDING]: onboarding || undefined,
  });
}
