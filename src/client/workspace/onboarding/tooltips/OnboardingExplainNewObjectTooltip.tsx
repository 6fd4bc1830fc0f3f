import { capitalize } from 'es-toolkit';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { onboardingFinish } from '../onboardingActions.ts';
import type { ExplainedElementType } from '../onboardingListeners.ts';
import { EXPLANATION_PICTURES } from './explanationPictures.tsx';
import './OnboardingExplainNewObjectTooltip.scss';

type ExplanationProps = { elementType: ExplainedElementType; message: string; tip?: string };

export function OnboardingExplainNewObjectTooltip({ elementType, message, tip }: ExplanationProps) {
  const dispatch = useAppDispatch();
  return (
    <div className={`OnboardingExplainNewObjectTooltip OnboardingTooltipContentExplain${capitalize(elementType)}`}>
      <Button className="OnboardingTooltipCloseButton" aria-label="Close" onClick={() => dispatch(onboardingFinish())}>
        <Icon name="close-x-small" />
      </Button>
      <svg className="hero-image" viewBox="0 0 224 124" aria-hidden="true">
        {EXPLANATION_PICTURES[elementType]}
      </svg>
      <div className="tip-body">
        <p className="primary-text">{message}</p>
        {tip && <p className="secondary-text">{tip}</p>}
      </div>
    </div>
  );
}
