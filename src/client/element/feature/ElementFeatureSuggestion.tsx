import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { ElementTip } from './ElementTip.tsx';
import './ElementFeatureSuggestion.scss';

type Props = { question: string; onConfirm: () => void; onDismiss: () => void };

export const ElementFeatureSuggestion = ({ question, onConfirm, onDismiss }: Props) => (
  <ElementTip className="ElementFeatureSuggestion added">
    <div className="text">{question}</div>
    <StyledButton className="thin" onClickFn={onDismiss}>
      No
    </StyledButton>
    <StyledButton className="thin primary" onClickFn={onConfirm}>
      Yes
    </StyledButton>
  </ElementTip>
);
