const NOTE_FONTS = ['1em Inter', '600 1em Inter', '600 1em "Source Serif 4"'];

/** Left to the first text that is drawn in them, they arrive after the notes, whose texts then move once more. */
export function preloadNoteFonts() {
  // A font that fails to load is asked for again by the texts.
  for (const font of NOTE_FONTS) document.fonts.load(font).catch(() => {});
}
