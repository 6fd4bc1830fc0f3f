import { Fade, type FadeProps } from '../animations/Fade.tsx';
import { Spinner, type SpinnerProps } from './Spinner.tsx';

export const SpinnerContainer = ({ show = false, fadeIn, ...props }: FadeProps & SpinnerProps) => (
  <Fade show={show} fadeIn={fadeIn} duration={200}>
    <Spinner {...props} />
  </Fade>
);
