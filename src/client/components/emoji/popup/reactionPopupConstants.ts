/**
 * Sizes, sections and starting values from which the picker's rows are computed.
 */
export const DEFAULT_COLUMN_COUNT = 8;
/**
 * Matches no category of the emoji data; `getCategoryEmojis` recognises it and reads the use
 * counts instead.
 */
export const RECENT_CATEGORY_ID = 'Frequently used';
export const SKIN_TONE_EMOJI_CODE = '1F44D';

/** In pixels, at every grid size. */
export const ROW_HEIGHT = 34;
/**
 * Distance from the top of a section's last row to the next title, which leaves a gap of 46 - 34 =
 * 12 pixels.
 */
export const LAST_ROW_IN_SECTION_HEIGHT = 46;
export const SHEET_BUTTON_SIZE = 42;
export const TOTAL_HORIZONTAL_SHEET_PADDING = 48;

/**
 * `category` has to match the emoji data, while `name` is displayed and identifies the section in
 * rows and menu.
 */
const section = (category: string, emojiCode: string, name = category) => ({ name, category, emojiCode });

/** The picker's sections, each with the emoji that stands for it in the menu. */
export const CATEGORIES = [
  section(RECENT_CATEGORY_ID, '1F552'),
  section('Smileys & Emotion', '1F600', 'Smileys & Emotions'),
  section('People & Body', '1F44B'),
  section('Animals & Nature', '1F431'),
  section('Food & Drink', '2615'),
  section('Travel & Places', '2708-FE0F'),
  section('Activities', '26BD'),
  section('Objects', '1F4A1'),
  section('Symbols', '267B-FE0F'),
  section('Flags', '1F6A9'),
];

/**
 * Use counts for a user who has none stored; higher ones are listed first.
 */
export const RECENTLY_USED_DEFAULTS: Record<string, number> = {
  '1F44D': 4,
  '1F44E': 3,
  '1F60A': 2,
  '1F600': 2,
  '1F642': 1,
  '1F914': 1,
  '1F60D': 1,
  '1F61E': 1,
};
