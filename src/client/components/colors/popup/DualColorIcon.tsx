import { getColorCssValue } from '#client/element/utils/elementColorStyleUtils.ts';
import { isCard } from '#common/elements/utils/elementTypeUtils.ts';
import './DualColorIcon.scss';

/** The second colour of a pair: a note's shows as a letter, any other as half of the swatch. */
export function DualColorIcon({ secondaryColor, selectedType }: { secondaryColor: string; selectedType?: string }) {
  const isLetter = isCard(selectedType);
  return (
    <span
      className={`DualColorIcon ${isLetter ? 'letter secondary-color letter-icon' : 'diagonal-half diagonal-half-icon'}`}
      style={{ color: getColorCssValue(secondaryColor) ?? undefined }}
      aria-hidden="true"
    >
      {isLetter && 'A'}
    </span>
  );
}
