import { Button } from '#client/components/buttons/Button.tsx';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { classNames } from '#client/utils/classNames.ts';

const STEPS_MAX = 2;

type HeaderProps = { stepNumber: number; onBack?: () => void; onSkip: () => void };

export const SegmentPickerHeader = ({ stepNumber, onBack, onSkip }: HeaderProps) => (
  <div className="SegmentPickerHeader">
    {stepNumber > 1 && (
      <Button className="step-back" onClick={onBack}>
        <Icon name="chevron-left" /> Back
      </Button>
    )}
    <span className={classNames('step-number step-indicator', { 'can-go-back': stepNumber > 1 })}>
      Step {stepNumber} of {STEPS_MAX}
    </span>
    <LinkButton className="skip-button secondary" onClick={onSkip}>
      Skip
    </LinkButton>
  </div>
);
