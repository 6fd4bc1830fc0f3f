const Nothing = () => null;

/** What the window has to say of an element type, for tests that look at one part of it. */
export const plainViews = {
  containerComponent: Nothing,
  presentationalComponent: Nothing,
  estimateHeight: () => 1,
  mainEditorKey: 'EDITOR',
  creationTool: null,
  earlyTyping: null,
};
