import { omit, pickBy } from 'es-toolkit';
import { getOriginalAliasContent } from '#common/alias/aliasUtils.ts';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement } from '#common/elements/elementRecord.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';

/** These keys belong to the board's tile alone. A lock that its alias took over could never be opened. */
const TILE_CONTENT_KEYS = ['locked', 'reactions'] as const;

/** The alias as it is drawn: its own look over the board's, and that over the one recorded when the alias was made. */
export function getRenderedAliasElement(alias: ImQVElement, board: MaybeElement): ImQVElement {
  const own = getContent(alias) ?? {};
  const content = {
    ...getOriginalAliasContent(alias),
    ...omit(getContent(board) ?? {}, TILE_CONTENT_KEYS),
    ...pickBy(own, Boolean),
    ...(own.secondaryColor === null && { secondaryColor: null }),
    // An image would cover the icon that was chosen for the alias.
    ...(own.icon && own.image === null && { image: null }),
  };
  return toElementRecord({ ...toPlainElement(alias), content }, alias);
}
