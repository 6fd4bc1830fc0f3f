import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getIsHideCommentsEnabled, getIsPresentationMode } from './presentationSelector.ts';

const PresentationMode = lazyView(() => import('./PresentationMode.tsx'), 'PresentationMode');

/** For the root of a workspace: what its style sheets go by. */
export const usePresentationClasses = () => ({
  presenting: useAppSelector(getIsPresentationMode),
  'hide-comments': useAppSelector(getIsHideCommentsEnabled),
});

export const LoadablePresentationMode = ({ currentBoardId }: { currentBoardId: string }) =>
  useAppSelector(getIsPresentationMode) && <PresentationMode currentBoardId={currentBoardId} />;
