import { type RefObject, useEffect, useId } from 'react';

/** A heading in a text names nothing, and its editor would take the id away again. */
const HEADINGS = ':is(h1, h2):not(.ProseMirror *)';

/** Names a dialog by its first heading, unless it has a label. */
export function useNamedByHeading(dialogRef: RefObject<HTMLElement | null>, label: string | undefined) {
  const headingId = useId();

  useEffect(() => {
    const dialog = dialogRef.current;
    if (!dialog || label) return;

    const takeName = () => {
      const heading = dialog.querySelector(HEADINGS);
      if (!heading) return;
      heading.id ||= headingId;
      dialog.setAttribute('aria-labelledby', heading.id);
    };
    takeName();
    // A content whose code is late brings its heading along.
    const observer = new MutationObserver(takeName);
    observer.observe(dialog, { childList: true, subtree: true });
    return () => observer.disconnect();
  }, [dialogRef, headingId, label]);
}
