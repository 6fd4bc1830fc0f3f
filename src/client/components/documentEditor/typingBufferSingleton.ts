let typingBuffer = '';

/** What is typed between the start of editing and the moment at which the editor has the focus. */
export const typingBufferSingleton = {
  addChar(characters: string | null | undefined) {
    typingBuffer += characters ?? '';
  },
  hasChars: () => typingBuffer !== '',
  getChars: () => typingBuffer,
  clear() {
    typingBuffer = '';
  },
};
