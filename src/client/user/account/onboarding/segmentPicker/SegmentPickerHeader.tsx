import { Button } from '#client/components/buttons/Button.tsx';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';

const STEPS_MAX = 2;

type HeaderProps = { stepNumber: number; onBack?: () => void; onSkip: () => void };

export function SegmentPickerHeader({ stepNumber, onBack, onSkip }: HeaderProps) {
  const step = (
    <span className="step-number">
      Step {stepNumber} of {STEPS_MAX}
    </span>
  );
  return (
    <div className="SegmentPickerHeader">
      {stepNumber > 1 ? (
        <Button className="step-indicator can-go-back" onClick={onBack}>
          {step}
          <span className="step-back">
            <Icon name="chevron-left" /> Back
          </span>
        </Button>
      ) : (
        <span className="step-indicator">{step}</span>
      )}
      <LinkButton className="skip-button secondary" onClick={onSkip}>
        Skip
      </LinkButton>
    </div>
  );
}
