import { useMemo, useState } from 'react';

/** The state of a setting that shows its value until its edit control is pressed. */
export function useReadOnlyOrEditable() {
  const [isEditing, setIsEditing] = useState(false);
  const handlers = useMemo(
    () => ({
      startEditing: () => setIsEditing(true),
      stopEditing: () => setIsEditing(false),
      toggleEditing: () => setIsEditing((current) => !current),
    }),
    [],
  );
  return { isEditing, ...handlers };
}
