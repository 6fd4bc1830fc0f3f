import type { ComponentType } from 'react';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import type { FloatingPanelProps } from '../../components/tooltips/FloatingPanel.tsx';
import type { TooltipPosition } from '../../components/tooltips/tooltipConstants.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';

/** What led to a step: an action, or the flow metadata of the address. */
export type StepMeta = object | undefined;

export type TipSelector = (meta: StepMeta, state: RootState) => string;

export type OnboardingTip<Selector = string> = Pick<
  FloatingPanelProps,
  'position' | 'distance' | 'delay' | 'className'
> & { selector: Selector; component: ComponentType };

type OnboardingArrow = {
  selector: string;
  fallbackSelector?: string;
  position: TooltipPosition;
  animate?: boolean;
  delay?: number;
};

export type OnboardingStep<Selector = string> = {
  id: string;
  /** Is asked about every action, with the state before it. */
  nextStep?: (action: AppAction, state: RootState) => string | false;
  /**
   * The step that fits the state better than this one. Asked before the step is shown and after every action, so that
   * a flow follows whoever undoes, walks ahead or goes elsewhere.
   */
  detour?: (state: RootState) => string | false;
  /** Run when the step has become current. */
  dispatch?: (meta: StepMeta) => Action | AppThunk;
  callback?: () => void;
  tip?: OnboardingTip<Selector>;
  arrow?: OnboardingArrow;
  /** Shows the bar from which the tour can be skipped. */
  tour?: { position: number; length: number };
  disable?: {
    selectors?: readonly string[];
    actions?: readonly string[];
    contextMenu?: boolean;
    sparedToolId?: string;
  };
};

/** A step as the table holds it: its tip may still have to find its target. */
export type OnboardingStepDefinition = OnboardingStep<string | TipSelector>;

export type OnboardingListener = {
  id: string;
  predicate: (action: AppAction, state: RootState) => boolean;
  attachmentPredicate?: (state: RootState) => boolean;
  /** Marked as seen when the listener fires. */
  educationCode: number;
  gotoStep: string;
};
