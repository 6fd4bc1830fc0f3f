import { type ReactNode, useRef } from 'react';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { useElementDropTarget } from '../dnd/useElementDropTarget.ts';
import { useNavigateOnHover } from '../dnd/useNavigateOnHover.ts';
import { boardDropTargetConfig } from './boardDropTargetConfig.ts';

/** What is dropped on the children goes into the board, and a drag that rests on them opens it. */
export function BoardDropTarget({ element, children }: { element: ElementLike; children: ReactNode }) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const { getState } = useAppStore();
  const { isHovered } = useElementDropTarget(boardDropTargetConfig, { element, getState }, nodeRef);
  useNavigateOnHover(isHovered ? getLinkedElementId(element) : undefined);

  return (
    <div ref={nodeRef} className={classNames('BoardDropTarget', { hovered: isHovered })}>
      {children}
    </div>
  );
}
