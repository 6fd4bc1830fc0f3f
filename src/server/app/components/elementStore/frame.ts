/** The index of what lies on a board has the state before the type. */
export const IN_ANY_STATE = `state IN ('PRESENT', 'TRASHED', 'DELETED')`;
export const NOT_DELETED = `state IN ('PRESENT', 'TRASHED')`;

/**
 * As SQL, with a list of ids as its first value: the elements, the boards within them at any depth, and whatever else lies in
 * them outside of those. An index finds what lies on the boards, so nobody has to go through all of it.
 */
export const toFrame = (state: string) => `RECURSIVE frame (id, element_type) AS (
  SELECT id, element_type FROM elements WHERE id IN (SELECT value FROM json_each(?1)) UNION
  SELECT elements.id, elements.element_type FROM frame CROSS JOIN elements ON parent_id = frame.id
  WHERE frame.element_type != 'BOARD' AND ${state} UNION
  SELECT elements.id, elements.element_type FROM frame CROSS JOIN elements ON board_id = frame.id
  WHERE frame.element_type = 'BOARD' AND elements.element_type = 'BOARD' AND ${state})`;

/** The same, with the clones that lie within the elements. */
export const toFrameAndClones = (state: string) => `${toFrame(state)}, clones (id, link_to) AS (
  SELECT elements.id, link_to FROM frame CROSS JOIN elements USING (id) WHERE elements.element_type = 'CLONE' UNION
  SELECT elements.id, link_to FROM frame CROSS JOIN elements ON board_id = frame.id
  WHERE frame.element_type = 'BOARD' AND elements.element_type = 'CLONE' AND ${state})`;
