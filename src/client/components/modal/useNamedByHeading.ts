import { type RefObject, useEffect, useId } from 'react';

/** Names a dialog by its first heading, unless it has a label. */
export function useNamedByHeading(dialogRef: RefObject<HTMLElement | null>, label: string | undefined) {
  const headingId = useId();

  useEffect(() => {
    const heading = dialogRef.current?.querySelector('h1, h2');
    if (!heading || label) return;
    heading.id ||= headingId;
    dialogRef.current?.setAttribute('aria-labelledby', heading.id);
  });
}
