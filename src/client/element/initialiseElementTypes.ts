import { initialiseElementTypes as registerTypesWithoutViews } from '#server/app/components/elements/initialiseElementTypes.ts';
import { registerAliasViews } from './alias/index.ts';
import { registerBoardViews } from './board/index.ts';
import { registerCardViews } from './card/index.ts';
import { registerCloneViews } from './clone/index.ts';
import { registerColumnViews } from './column/index.ts';

/** Call once, before anything is drawn. A type with views has a folder beside `card` and a line here. */
export function initialiseElementTypes() {
  // The reducers must know every type, whether or not this window can draw it.
  registerTypesWithoutViews();
  registerCardViews();
  registerBoardViews();
  registerAliasViews();
  registerCloneViews();
  registerColumnViews();
}
