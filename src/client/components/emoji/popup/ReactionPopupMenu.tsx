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

export const ReactionPopupMenu = ({ rows, currentSection, onChooseSection, onFilter }: Props) => (
  <PopupModeMenu
    modeList={SECTION_MODES.map((mode) => ({ ...mode, disabled: !rows.some(({ section }) => section === mode.slug) }))}
    popupMode={currentSection}
    setMode={({ mode }) => onChooseSection(mode)}
    tools={<ReactionPopupSkinTonePicker />}
    showSearch
    searchPlaceholder="Search emojis..."
    handleSearchChange={onFilter}
  />
);
