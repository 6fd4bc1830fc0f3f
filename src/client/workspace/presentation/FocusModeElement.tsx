import { useLayoutEffect, useRef, useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { Element } from '../../element/Element.tsx';
import { EnlargedCopyContext } from '../../element/enlargedCopy.ts';
import { LargestImageContext } from '../../element/image/largestImage.ts';
import { prefersReducedMotion } from '../../platform/platformBrowserUtils.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { findElementNode } from './focusModeUtils.ts';
import { focusElementActive, focusElementInactive } from './presentationActions.ts';
import { getFocusModeStatus } from './presentationSelector.ts';

const DURATION = 260;
const SHARE_OF_WINDOW = 0.84;
const MAX_SCALE = 3.5;

/** What is too tall to be read whole keeps its size, and scrolls. */
function getFittingScale({ offsetWidth, offsetHeight }: HTMLElement) {
  const [byWidth, byHeight] = [window.innerWidth / offsetWidth, window.innerHeight / offsetHeight];
  return Math.min(MAX_SCALE, SHARE_OF_WINDOW * byWidth, Math.max(1, SHARE_OF_WINDOW * byHeight));
}

/** Lays the node over the element's place on the board. */
function getResting(node: HTMLElement, elementId: string): Keyframe {
  const [from, to] = [findElementNode(elementId)?.getBoundingClientRect(), node.getBoundingClientRect()];
  if (!from || !to.width) return { opacity: 0 };
  return { transform: `translate(${from.left - to.left}px, ${from.top - to.top}px) scale(${from.width / to.width})` };
}

export function FocusModeElement({ element, boardId }: { element: ImQVElement; boardId: string }) {
  const dispatch = useAppDispatch();
  const status = useAppSelector(getFocusModeStatus);
  const elementId = getElementId(element) ?? '';
  const frameRef = useRef<HTMLDivElement>(null);
  const contentRef = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<{ width: number; height: number; scale: number }>();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const isPlaced = size !== undefined;

  useLayoutEffect(() => {
    const content = contentRef.current;
    if (!content) return undefined;
    const observer = new ResizeObserver(() => {
      const scale = getFittingScale(content);
      setSize({ width: content.offsetWidth * scale, height: content.offsetHeight * scale, scale });
    });
    observer.observe(content);
    observer.observe(document.documentElement);
    return () => observer.disconnect();
  }, []);

  useLayoutEffect(() => {
    const frame = frameRef.current;
    if (!frame || !isPlaced || status === 'ACTIVE') return undefined;

    const isLeaving = status === 'DISAPPEARING';
    const [resting, enlarged] = [getResting(frame, elementId), { transform: 'none', opacity: 1 }];
    const duration = prefersReducedMotion() ? 0 : DURATION;
    const animation = frame.animate(isLeaving ? [enlarged, resting] : [resting, enlarged], {
      duration,
      easing: 'ease-out',
      fill: 'both',
    });
    animation.onfinish = () => dispatch(isLeaving ? focusElementInactive() : focusElementActive());
    return () => animation.cancel();
  }, [dispatch, elementId, isPlaced, status]);

  return (
    <div
      ref={frameRef}
      className="FocusModeElement"
      style={size ? { width: size.width, height: size.height } : { opacity: 0 }}
    >
      <div ref={contentRef} className="CanvasElement" style={{ scale: size?.scale }}>
        <EnlargedCopyContext value>
          <LargestImageContext value>
            <Element {...{ elementId, gridSize, permissions, element }} currentBoardId={boardId} />
          </LargestImageContext>
        </EnlargedCopyContext>
      </div>
    </div>
  );
}
