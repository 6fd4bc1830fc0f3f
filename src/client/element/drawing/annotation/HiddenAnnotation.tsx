/** Takes an annotation out of sight while an editor, here or elsewhere, shows its strokes. */
export const HiddenAnnotation = ({ elementId }: { elementId: string }) => (
  <style>{`.Element[data-element-id="${CSS.escape(elementId)}"] > .Annotation { visibility: hidden }`}</style>
);
