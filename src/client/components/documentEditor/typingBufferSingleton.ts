let typingBuffer = '';

export const toSingleLine = (typed: string) => typed.replace(/\n+$/, '').replaceAll('\n', ' ');

/** What is typed between the start of editing and the moment at which the editor has the focus. */
export const typingBufferSingleton = {
  addChar(characters: string | null | undefined) {
    typingBuffer += characters ?? '';
  },
  hasChars: () => typingBuffer !== '',
  getChars: () => typingBuffer,
  /** For a field of one line. Empties the buffer. */
  takeLine() {
    const line = toSingleLine(typingBuffer);
    typingBuffer = '';
    return line;
  },
  /** Takes out one character after the other, so that whoever acts on one of them can claim the rest. */
  *drain() {
    while (typingBuffer) {
      const [character] = typingBuffer;
      typingBuffer = typingBuffer.slice(character.length);
      yield character;
    }
  },
  clear() {
    typingBuffer = '';
  },
};
