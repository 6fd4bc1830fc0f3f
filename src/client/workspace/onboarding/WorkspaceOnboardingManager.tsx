import type { MouseEvent } from 'react';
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

const createDisableStylesheet = (selectors: readonly string[]) =>
  selectors
    .map((selector) => `${selector} { opacity: 0.3; } ${selector}, ${selector} * { pointer-events: none !important; }`)
    .join('\n');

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
  if (useAppSelector(getIsPresentationMode)) return null;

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
