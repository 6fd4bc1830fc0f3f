import { useState } from 'react';
import { isDetachedBreadcrumbReady } from '#client/app/initialisation/initialisationSelector.ts';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { isCurrentUserAvailable } from '#client/user/currentUserSelector.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { breadcrumbSelector } from '../../breadcrumbs/breadcrumbSelector.ts';
import { getSidebarRootIds } from '../../sidebar/sidebarSelector.ts';
import { saveCurrentBoardToHome } from './saveToHomeActions.ts';
import './SaveToHomeButton.scss';

/** No way leads from the user's home, nor from the sidebar, to the board in view. */
function canSaveToHome(state: RootState) {
  if (!isCurrentUserAvailable(state) || !isDetachedBreadcrumbReady(state)) return false;
  const { detached, complete, path } = breadcrumbSelector(state);
  if (getSidebarRootIds(state).some((id) => path.includes(id))) return false;
  return detached && complete && canRead(getCurrentBoardPermissions(state));
}

export function SaveToHomeButton() {
  const dispatch = useAppDispatch();
  const isShown = useAppSelector(canSaveToHome);
  const [isSaving, setIsSaving] = useState(false);
  if (!isShown) return null;

  async function save() {
    setIsSaving(true);
    await dispatch(saveCurrentBoardToHome()).catch(ignoreFetchFailure);
    setIsSaving(false);
  }

  return (
    <StyledButton className="SaveToHomeButton" busy={isSaving} disabled={isSaving} onClick={save}>
      <Icon name="save-workspace-arrow" />
      Save to Home
    </StyledButton>
  );
}
