const NOTE_FONTS = ['1em Inter', '600 1em Inter', '600 1em "Source Serif 4"'];

/** Fonts that are left to the first text drawn in them arrive after the notes, whose texts then move once more. */
export function preloadNoteFonts() {
  // A font that fails to load is asked for again by the texts.
  for (const font of NOTE_FONTS) document.fonts.load(font).catch(() => {});
}
