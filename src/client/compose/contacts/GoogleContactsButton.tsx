import { GOOGLE_SCOPES } from '#common/auth/googleUtils.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { withQuery } from '../../routing/locationUtils.ts';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { useLocation } from '../../routing/routerHooks.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { navigateToGoogleAuthorisation } from '../../user/google/googleActions.ts';
import { hasGoogleContactsScopeSelector } from '../../user/google/googleContactsSelector.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';

const usePickerUrl = () => withQuery(ROUTE_PATHS.COMPOSE_CONTACTS, useLocation().query);

/** Leaves the page, which comes back at the picker. */
export function SyncGoogleContactsButton() {
  const path = usePickerUrl();
  const authorisation = { scope: GOOGLE_SCOPES.contacts_read_only, originPath: path, redirectPath: path };

  return (
    <StyledButton className="GoogleButton outlined" onClick={() => navigateToGoogleAuthorisation(authorisation)}>
      Sync Google contacts
    </StyledButton>
  );
}

function SelectGoogleContactsButton() {
  const dispatch = useAppDispatch();
  const pickerUrl = usePickerUrl();

  return (
    <StyledButton
      className="GoogleButton outlined"
      onClick={() => dispatch(navigateToUrl(pickerUrl, { replaceUrl: true }))}
    >
      Choose Google contacts
    </StyledButton>
  );
}

export function GoogleContactsButton() {
  const hasScope = useAppSelector(hasGoogleContactsScopeSelector);
  if (hasScope) return <SelectGoogleContactsButton />;
  // Without outside services the authorisation would only lead back here, with the draft lost.
  return !getClientConfig().disableThirdPartyResources && <SyncGoogleContactsButton />;
}
