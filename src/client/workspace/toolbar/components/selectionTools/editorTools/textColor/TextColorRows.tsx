import type { MaybeElement } from '#common/elements/elementModel.ts';
import type { GetTextFormat } from '../formatters/textFormatter.ts';
import { useTextFormat } from '../formatters/useTextFormatter.ts';
import { getElementDefaultColors } from './getElementDefaultColors.ts';
import { TextColorButton, type TextColorButtonProps } from './TextColorButton.tsx';
import { HIGHLIGHT_CHOICES, TEXT_COLOR_CHOICES } from './textColorChoices.ts';
import './TextColorRows.scss';

type ColorChoice = Pick<TextColorButtonProps, 'label' | 'className'> & { getFormat: GetTextFormat };

const NO_COLOR: ColorChoice = {
  label: 'Default color',
  className: 'text-default',
  getFormat: (formatter) => formatter.noColor(),
};

const TEXT_COLORS = TEXT_COLOR_CHOICES.map(
  ({ color, ...look }): ColorChoice => ({
    ...look,
    getFormat: (formatter) => formatter.textColor(color),
  }),
);

const HIGHLIGHTS = HIGHLIGHT_CHOICES.map(
  ({ color, ...look }): ColorChoice => ({
    ...look,
    getFormat: (formatter) => formatter.highlight(color),
  }),
);

type ChoiceButtonProps = ColorChoice & Pick<TextColorButtonProps, 'customTextColor' | 'customBackgroundColor'>;

function ChoiceButton({ getFormat, ...button }: ChoiceButtonProps) {
  const { isActive, apply } = useTextFormat(getFormat);
  return <TextColorButton {...button} active={isActive} onSelect={apply} />;
}

/** The colours and highlights for the active editor's selection. Plain text is shown as it looks in `element`. */
export function TextColorRows({ element }: { element?: MaybeElement }) {
  const { defaultTextColor, defaultBackgroundColor } = getElementDefaultColors(element) ?? {};

  return (
    <div className="TextColorRows">
      <div className="text-color-section color">
        <span className="row-name">Color</span>
        <div className="text-color-row">
          <ChoiceButton
            {...NO_COLOR}
            customTextColor={defaultTextColor}
            customBackgroundColor={defaultBackgroundColor}
          />
          {TEXT_COLORS.map((choice) => (
            <ChoiceButton key={choice.className} {...choice} />
          ))}
        </div>
      </div>
      <div className="text-color-section background">
        <span className="row-name">Highlight</span>
        <div className="text-color-row">
          {HIGHLIGHTS.map((choice) => (
            <ChoiceButton key={choice.className} {...choice} />
          ))}
        </div>
      </div>
    </div>
  );
}
