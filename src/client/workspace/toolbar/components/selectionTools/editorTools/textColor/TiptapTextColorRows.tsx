import type { ChainedCommands, Editor } from '@tiptap/core';
import { capitalize } from 'es-toolkit';
import {
  JsonMarkType,
  VALID_QUORVINE_HIGHLIGHT_COLORS,
  VALID_QUORVINE_TEXT_COLORS,
} from '#common/documentEditor/jsonContent.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import {
  useActiveTiptapEditorCallback,
  useTiptapActiveEditorSelector,
} from '../../../../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { getElementDefaultColors } from './getElementDefaultColors.ts';
import { TextColorButton, type TextColorButtonProps } from './TextColorButton.tsx';
import './TiptapTextColorRows.scss';

type ColorChoice = Pick<TextColorButtonProps, 'label' | 'className'> & {
  isActive: (editor?: Editor) => boolean;
  apply: (commands: ChainedCommands) => ChainedCommands;
};

const NO_COLOR: ColorChoice = {
  label: 'Default color',
  className: 'text-default',
  isActive: (editor) => !editor?.isActive(JsonMarkType.textStyle) && !editor?.isActive(JsonMarkType.highlight),
  apply: (commands) => commands.unsetColor().unsetHighlight(),
};

const TEXT_COLORS = VALID_QUORVINE_TEXT_COLORS.map(
  (color): ColorChoice => ({
    label: `${capitalize(color)} text`,
    className: `text-${color}`,
    isActive: (editor) => Boolean(editor?.isActive(JsonMarkType.textStyle, { color })),
    apply: (commands) => commands.setColor(color),
  }),
);

const HIGHLIGHTS = VALID_QUORVINE_HIGHLIGHT_COLORS.map(
  (color): ColorChoice => ({
    label: `${color === 'darkgrey' ? 'Dark grey' : capitalize(color)} highlight`,
    className: `bg-${color}`,
    isActive: (editor) => Boolean(editor?.isActive(JsonMarkType.highlight, { color })),
    apply: (commands) => commands.setHighlight({ color }),
  }),
);

type ChoiceButtonProps = ColorChoice & Pick<TextColorButtonProps, 'customTextColor' | 'customBackgroundColor'>;

function ChoiceButton({ isActive, apply, ...button }: ChoiceButtonProps) {
  const active = useTiptapActiveEditorSelector(isActive);
  const handleSelect = useActiveTiptapEditorCallback((editor) => editor && apply(editor.chain()).run());
  return <TextColorButton {...button} active={active} onSelect={handleSelect} />;
}

/** The colours and highlights for the active editor's selection. Plain text is shown as it looks in `element`. */
export function TiptapTextColorRows({ element }: { element?: MaybeElement }) {
  const { defaultTextColor, defaultBackgroundColor } = getElementDefaultColors(element) ?? {};

  return (
    <div className="TiptapTextColorRows">
      <span className="row-name">Color</span>
      <ChoiceButton {...NO_COLOR} customTextColor={defaultTextColor} customBackgroundColor={defaultBackgroundColor} />
      {TEXT_COLORS.map((choice) => (
        <ChoiceButton key={choice.className} {...choice} />
      ))}
      <span className="row-name">Highlight</span>
      {HIGHLIGHTS.map((choice) => (
        <ChoiceButton key={choice.className} {...choice} />
      ))}
    </div>
  );
}
