import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../reducers/index.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { breadcrumbSelector } from '../../workspace/breadcrumbs/breadcrumbSelector.ts';
import { getPublishedBreadcrumbIds } from '../../workspace/preview/previewBreadcrumbSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../../workspace/preview/previewSelector.ts';

/** In a preview, the way up ends where it does for visitors. */
function getBackBoardId(state: RootState) {
  const isPreview = isPublishPreviewModeEnabledSelector(state);
  return (isPreview ? getPublishedBreadcrumbIds(state) : breadcrumbSelector(state).path).at(-2);
}

export function MobileBoardHeaderBackButton() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getBackBoardId);
  if (!boardId) return null;

  return (
    <Button
      className="MobileBoardHeaderBackButton"
      aria-label="Back"
      onClick={() => dispatch(navigateToBoard({ boardId }))}
    >
      <Icon name="mobile-header-back-chevron" />
    </Button>
  );
}

/** Stands in for the header on a phone that lies on its side. */
export function MobileLandscapeBackButton() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getBackBoardId);
  const title = useAppSelector((state) => boardId && getTitle(getElements(state).get(boardId)));
  if (!boardId) return null;

  return (
    <Button
      className="MobileLandscapeBackButton"
      onClick={() => dispatch(navigateToBoard({ boardId, navigationSource: 'back' }))}
    >
      <Icon name="mobile-header-back-chevron" />
      <span className="title">{title || 'Back'}</span>
    </Button>
  );
}
