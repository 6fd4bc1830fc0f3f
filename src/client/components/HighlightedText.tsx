import { type ComponentType, memo, type ReactNode } from 'react';
import { splitByMatches } from '#common/utils/splitByMatches.ts';
import { classNames } from '../utils/classNames.ts';
import { getKerningClass } from '../utils/longWords.ts';
import './HighlightedText.scss';

type HighlightedTextProps = {
  text: string;
  highlightText?: string | null;
  className?: string;
  HighlightComponent?: ComponentType<{ children: ReactNode }>;
  split?: typeof splitByMatches;
};

/** Only a new line ends what the font of titles moves together: it moves letters closer to spaces, too. */
const TITLE_GAPS = /\n/;

const DefaultHighlightComponent = ({ children }: { children: ReactNode }) => (
  <span className="highlight">{children}</span>
);

export const HighlightedText = memo(function HighlightedText(props: HighlightedTextProps) {
  const { highlightText, className, split = splitByMatches } = props;
  // Names come from anybody, and may be stored as anything.
  const text = typeof props.text === 'string' ? props.text : '';
  const { HighlightComponent = DefaultHighlightComponent } = props;
  return (
    <span className={classNames('HighlightedText', className, getKerningClass(text, TITLE_GAPS))}>
      {split(text, highlightText).map((part, index) => {
        const Part = part.isMatch ? HighlightComponent : 'span';
        return <Part key={index}>{part.text}</Part>;
      })}
    </span>
  );
});
