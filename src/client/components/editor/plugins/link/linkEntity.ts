import { DRAFT_ENTITY_MUTABILITY } from '../../draftjsConstants.ts';
import { ENTITIES } from '../../richText/richTextConstants.ts';
import type { EntityChange } from '../../store/editorActions.ts';

export const toLinkEntity = (url: string): EntityChange => ({
  entityType: ENTITIES.LINK,
  mutability: DRAFT_ENTITY_MUTABILITY.MUTABLE,
  data: { url },
});
