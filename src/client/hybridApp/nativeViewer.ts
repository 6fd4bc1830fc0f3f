/** Set in a native app that has viewers of its own. Answers whether one of them shows the element. */
export const nativeViewer: { present?: (elementId: string) => boolean } = {};
