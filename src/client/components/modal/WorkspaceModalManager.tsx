import { type ComponentType, Suspense } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { TransitionGroup } from '../animations/TransitionGroup.tsx';
import type { ManagedModalProps } from './ModalManager.tsx';
import { MODAL_TRANSITION, type ModalName, UNNAMED_MODAL } from './modalConstants.ts';
import { activeModalIdSelector } from './modalSelector.ts';
import { NonRouteModalManager } from './NonRouteModalManager.tsx';

export type WorkspaceModalProps = ManagedModalProps & { currentBoardId?: string | null };

/** The views may be lazy; nothing shows while one loads. */
export type WorkspaceModals = Partial<Record<ModalName, ComponentType<WorkspaceModalProps>>>;

export function WorkspaceModalManager({
  modals,
  currentBoardId,
}: {
  modals: WorkspaceModals;
  currentBoardId?: string | null;
}) {
  const name = useAppSelector(activeModalIdSelector);
  const View = name && name !== UNNAMED_MODAL ? modals[name] : undefined;

  return (
    <Suspense>
      <TransitionGroup {...MODAL_TRANSITION}>
        {View && (
          <NonRouteModalManager key={name}>
            <View currentBoardId={currentBoardId} />
          </NonRouteModalManager>
        )}
      </TransitionGroup>
    </Suspense>
  );
}
