import type { ElementDuplication } from '#common/api/elementsApi.ts';
import {
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_DUPLICATION_COMPLETE,
  ELEMENT_DUPLICATION_PROCESSING,
  ELEMENT_INDIVIDUAL_DUPLICATION,
} from '#common/elements/elementConstants.ts';

export const individualDuplication = (copy: { duplicateElementId: string; originalElementId: string }) =>
  ({ type: ELEMENT_INDIVIDUAL_DUPLICATION, ...copy }) as const;

export const contentsDuplication = (elements: ElementDuplication[], tokens: string[]) =>
  ({ type: ELEMENT_DUPLICATE_CONTENTS, elements, tokens, sync: true }) as const;

export const duplicationProcessing = (elementIds: string[]) =>
  ({ type: ELEMENT_DUPLICATION_PROCESSING, elementIds, loading: true }) as const;

export const duplicationComplete = (elementIds: string[]) =>
  ({ type: ELEMENT_DUPLICATION_COMPLETE, elementIds, loading: false }) as const;

export type DuplicationAction = ReturnType<
  typeof individualDuplication | typeof duplicationProcessing | typeof duplicationComplete
>;
