import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { isInTextField } from '#client/utils/keyboard/keyBindings.ts';
import { getActiveBlockEditor } from '../../editor/store/activeBlockEditor.ts';
import { type PopupModeButtonProps, PopupModeMenu } from '../../popupPanel/types/PopupModeMenu.tsx';
import { ReactionPopupEmojiButton } from './ReactionPopupEmojiButton.tsx';
import { ReactionPopupSkinTonePicker } from './ReactionPopupSkinTonePicker.tsx';
import { CATEGORIES } from './reactionPopupConstants.ts';
import type { PickerRow } from './reactionPopupUtil.ts';

type Props = {
  rows: PickerRow[];
  currentSection?: string;
  onChooseSection: (section: string) => void;
  onFilter: (text: string) => void;
};

const SECTION_MODES = CATEGORIES.map(({ name, emojiCode }) => ({
  slug: name,
  title: name,
  Component: ({ mode, popupMode, setMode }: PopupModeButtonProps) => (
    <ReactionPopupEmojiButton
      emojiCode={emojiCode}
      label={name}
      selected={name === popupMode}
      disabled={mode.disabled}
      onClick={() => setMode({ mode: name })}
    />
  ),
}));

/** A text that is still being edited goes on where it was. */
function giveFocusBack(lender: Element | null) {
  if (!(lender instanceof HTMLElement && lender.isContentEditable) || isInTextField(document.activeElement)) return;
  // The block editor would take a plain focus for a caret at its start.
  (getActiveBlockEditor() ?? lender).focus({ preventScroll: true });
}

/** What is typed is a search, and not meant for the element. On a touch screen the keyboard would hide the picker. */
function borrowFocus(input: HTMLInputElement | null) {
  if (!input || platformSingleton.features.isTouch) return;
  const lender = document.activeElement;
  // The popup is hidden until it has found its place.
  const frame = requestAnimationFrame(() => input.focus({ preventScroll: true }));
  return () => {
    cancelAnimationFrame(frame);
    queueMicrotask(() => giveFocusBack(lender));
  };
}

export const ReactionPopupMenu = ({ rows, currentSection, onChooseSection, onFilter }: Props) => (
  <PopupModeMenu
    modeList={SECTION_MODES.map((mode) => ({ ...mode, disabled: !rows.some(({ section }) => section === mode.slug) }))}
    popupMode={currentSection}
    setMode={({ mode }) => onChooseSection(mode)}
    tools={<ReactionPopupSkinTonePicker />}
    showSearch
    searchRef={borrowFocus}
    searchPlaceholder="Search emojis..."
    handleSearchChange={onFilter}
  />
);
