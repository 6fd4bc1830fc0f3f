/*
 * Computes what the picker shows, without touching the store or the DOM. `getEmojisRowData` goes
 * through the sections in order, gathers the emojis of each, filters them, cuts them into rows and
 * gives every row its pixel offset. The small helpers resolve codes to records and tones to
 * variations, and keep the use counts.
 */
import { chunk } from 'es-toolkit';
import { type EmojiRecord, SKIN_TONE_CATEGORY } from '#common/reactions/emoji.ts';
import {
  CATEGORIES,
  DEFAULT_COLUMN_COUNT,
  LAST_ROW_IN_SECTION_HEIGHT,
  RECENT_CATEGORY_ID,
  ROW_HEIGHT,
  SHEET_BUTTON_SIZE,
  TOTAL_HORIZONTAL_SHEET_PADDING,
} from './reactionPopupConstants.ts';

type UseCounts = Record<string, number>;

/** A row without `emojis` is the title of its section. `top` is in pixels. */
export type PickerRow = { key: string; section: string; top: number; emojis?: EmojiRecord[] };

const MAX_RECENT_ROWS = 3;

/**
 * Falls back to the plain code for an emoji that has no variation in this tone.
 */
export const getCompleteEmojiCode = (emoji: EmojiRecord, skinTone = '') =>
  emoji.skin_variations?.[skinTone]?.unified ?? emoji.unified;

export const getSkinToneCodes = (emojiData: EmojiRecord[]) =>
  emojiData.filter(({ category }) => category === SKIN_TONE_CATEGORY).map(({ unified }) => unified);

export const getEmojiDataForCode = (emojiData: EmojiRecord[], code: string) =>
  emojiData.find(({ unified }) => unified === code);

/**
 * Returns a new object and leaves `counts` alone, as it may be the store's state or the shared
 * defaults.
 */
export const prepareRecentlyUsedEmojiCodes = (code: string, counts: UseCounts) => ({
  ...counts,
  [code]: (counts[code] ?? 0) + 1,
});

/**
 * Sorting upwards and then reversing puts the later entry first among equal counts: with the
 * defaults, 1F600 comes before 1F60A. The limit, 3 * 8 = 24 codes in the popup, applies before
 * unknown codes and the search filter take any away.
 */
const orderRecentlyUsed = (counts: UseCounts, columnCount: number) =>
  Object.entries(counts)
    .sort(([, a], [, b]) => a - b)
    .reverse()
    .slice(0, MAX_RECENT_ROWS * columnCount)
    .map(([code]) => code);

function getCategoryEmojis(emojiData: EmojiRecord[], category: string, counts: UseCounts, columnCount: number) {
  if (category === RECENT_CATEGORY_ID)
    return orderRecentlyUsed(counts, columnCount).flatMap((code) => getEmojiDataForCode(emojiData, code) ?? []);
  // `filter` has made a new array, so sorting in place does not disturb `emojiData`.
  return emojiData.filter((emoji) => emoji.category === category).sort((a, b) => a.sort_order - b.sort_order);
}

/** The number of emojis in a row: as many as fit into the sheet of a phone; the popup has a width of its own. */
export const getColumnCount = (isMobile: boolean, windowWidth: number) =>
  isMobile
    ? Math.max(1, Math.floor((windowWidth - TOTAL_HORIZONTAL_SHEET_PADDING) / SHEET_BUTTON_SIZE))
    : DEFAULT_COLUMN_COUNT;

export function getEmojisRowData(
  emojiData: EmojiRecord[],
  counts: UseCounts,
  filter = '',
  columnCount = DEFAULT_COLUMN_COUNT,
) {
  // A filter of blanks is trimmed to nothing, which every name includes, so all emojis stay.
  const phrase = filter.trim().toLowerCase();
  const matches = ({ name, short_names }: EmojiRecord) =>
    [name, ...short_names].some((text) => text.toLowerCase().includes(phrase));

  const rows: PickerRow[] = [];
  for (const { name: section, category } of CATEGORIES) {
    const lines = chunk(getCategoryEmojis(emojiData, category, counts, columnCount).filter(matches), columnCount);
    // A section without matches gets no title either; the menu disables its button because no row
    // names it.
    if (lines.length === 0) continue;

    const previous = rows.at(-1);
    // With two rows of emojis in the first section, the title is at 0, the rows at 34 and 68, and
    // the next title at 68 + 46 = 114.
    const top = previous ? previous.top + LAST_ROW_IN_SECTION_HEIGHT : 0;
    rows.push(
      { key: section, section, top },
      ...lines.map((emojis, i) => ({ key: `${section}-${i}`, section, top: top + (i + 1) * ROW_HEIGHT, emojis })),
    );
  }
  return rows;
}
