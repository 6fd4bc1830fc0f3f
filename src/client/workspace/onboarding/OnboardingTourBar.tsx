import { range } from 'es-toolkit';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { skipTour } from './onboardingFlowActions.ts';
import './OnboardingTourBar.scss';

/** The way out of a tour. It hangs on no target, so it is there even when the tip is not. */
export function OnboardingTourBar({ position, length }: { position: number; length: number }) {
  const dispatch = useAppDispatch();
  return (
    <aside className="OnboardingTourBar" aria-label="Quick tour">
      Quick tour
      <span className="dots" role="img" aria-label={`Step ${position} of ${length}`}>
        {range(length).map((index) => (
          <span key={index} className={classNames({ reached: index < position })} />
        ))}
      </span>
      <StyledButton onClick={() => dispatch(skipTour())}>Skip tour</StyledButton>
    </aside>
  );
}
