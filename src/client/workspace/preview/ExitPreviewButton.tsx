import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import { buildBoardUrl } from '../../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getPublishPreviewStartingBoardId, isPublishPreviewModeEnabledSelector } from './previewSelector.ts';

export function ExitPreviewButton() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getPublishPreviewStartingBoardId);
  const isPreview = useAppSelector(isPublishPreviewModeEnabledSelector);
  if (!isPreview || !boardId) return null;

  return (
    <StyledButton className="primary thin" onClick={() => dispatch(navigateToUrl(buildBoardUrl({ boardId })))}>
      Exit preview
    </StyledButton>
  );
}
