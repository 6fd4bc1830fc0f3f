/*
 * Renders what the current onboarding step asks for: a tip, an arrow, the tour's bar and a block
 * on parts of the workspace. The block has two halves fed by one list of selectors, a style
 * element against the pointer and a key listener against Enter and Space. Dragging and drawing
 * take the tip away, drawing takes the bar too, and a presentation hides the lot and lifts both
 * halves of the block.
 */
import { type MouseEvent, useEffect } from 'react';
import { FloatingArrow } from '../../components/tooltips/FloatingArrow.tsx';
import { FloatingPanel } from '../../components/tooltips/FloatingPanel.tsx';
import { getIsAnnotationModeEnabled } from '../../element/drawing/annotation/annotationSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { getIsPresentationMode } from '../presentation/presentationSelector.ts';
import { OnboardingTourBar } from './OnboardingTourBar.tsx';
import type { OnboardingStep, OnboardingTip } from './onboardingTypes.ts';
import './WorkspaceOnboardingManager.scss';

const MOUNT_POINT = '#app .Workspace.workspace-ready';

/**
 * Each entry is to hold one selector: from ".a, .b" the last rule would name the descendants of .b
 * alone.
 */
const createDisableStylesheet = (selectors: readonly string[]) =>
  selectors
    .map((selector) => `${selector} { opacity: 0.3; } ${selector}, ${selector} * { pointer-events: none !important; }`)
    .join('\n');

/** The style sheet keeps only the pointer away. */
function useBlockedKeys(selectors: readonly string[] | undefined) {
  useEffect(() => {
    if (!selectors) return;
    // The entries become one selector list, ".a,.b" for two of them, so closest finds a blocked
    // ancestor of either kind.
    const blocked = selectors.join();
    function blockKey(event: KeyboardEvent) {
      const isPress = event.key === 'Enter' || event.key === ' ';
      if (!isPress || !(event.target instanceof Element) || !event.target.closest(blocked)) return;
      event.preventDefault();
      event.stopPropagation();
    }
    // Capturing at the window comes before the handlers further down, so a blocked button never
    // sees the key. The removal must repeat the true, or the listener would stay.
    window.addEventListener('keydown', blockKey, true);
    return () => window.removeEventListener('keydown', blockKey, true);
  }, [selectors]);
}

/** Names the side from which a tip enters: that of its target. */
const getTransitionDirectionClass = ({ position = 'top' }: Pick<OnboardingTip, 'position'>) =>
  `transition-${{ top: 'bottom', bottom: 'top', left: 'right', right: 'left', center: 'bottom' }[position]}`;

/** A tip often stands beside a text that is being typed. */
const keepFocus = (event: MouseEvent) => event.preventDefault();

const TipPanel = ({ component: Content, className, ...placement }: OnboardingTip) => (
  <FloatingPanel
    {...placement}
    className={classNames('WorkspaceOnboardingFloatingPanel', getTransitionDirectionClass(placement), className)}
    role="status"
    mountPointSelector={MOUNT_POINT}
    pollPosition
    onMouseDown={keepFocus}
  >
    <Content />
  </FloatingPanel>
);

export function WorkspaceOnboardingManager({ step: { id, tip, arrow, tour, disable } }: { step: OnboardingStep }) {
  const isDragging = useAppSelector(isDraggingSelector);
  const isDrawing = useAppSelector(getIsAnnotationModeEnabled);
  // The tip would lie between the pointer and the place of the drop, or of the next stroke.
  const isInTheWay = isDragging || isDrawing;
  const isPresenting = useAppSelector(getIsPresentationMode);
  // Hooks have to run in each render, so this call stands above the early return, and undefined is
  // what releases the keys during a presentation.
  useBlockedKeys(isPresenting ? undefined : disable?.selectors);
  if (isPresenting) return null;

  return (
    <div className="WorkspaceOnboarding">
      {disable?.selectors && <style>{createDisableStylesheet(disable.selectors)}</style>}
      {tip && !isInTheWay && <TipPanel key={`${id}-${tip.selector}`} {...tip} />}
      {arrow && <FloatingArrow key={id} {...arrow} />}
      {/* The drawing tools stand where the tour's bar does. */}
      {tour && !isDrawing && <OnboardingTourBar {...tour} />}
    </div>
  );
}
