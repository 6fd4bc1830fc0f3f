import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getIsHideCommentsEnabled, getIsPresentationMode } from './presentationSelector.ts';

const PresentationMode = lazyView(() => import('./PresentationMode.tsx'), 'PresentationMode');

/** The classes for a workspace's root by which style sheets know of a presentation. */
export const usePresentationClasses = () => ({
  presenting: useAppSelector(getIsPresentationMode),
  'hide-comments': useAppSelector(getIsHideCommentsEnabled),
});

export const LoadablePresentationMode = ({ currentBoardId }: { currentBoardId: string }) =>
  useAppSelector(getIsPresentationMode) && <PresentationMode currentBoardId={currentBoardId} />;
