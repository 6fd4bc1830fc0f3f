import { useState } from 'react';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { isDetachedBreadcrumbReady } from '../../../app/initialisation/initialisationSelector.ts';
import { StyledButton } from '../../../components/buttons/StyledButton.tsx';
import { Icon } from '../../../components/icons/Icon.tsx';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import { isCurrentUserAvailable } from '../../../user/currentUserSelector.ts';
import { getCurrentBoardPermissions } from '../../../utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '../../../utils/services/http/asyncResource/asyncResource.ts';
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
