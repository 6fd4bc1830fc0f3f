import type { MaybeElement } from '../elements/elementModel.ts';
import { isAnnotation, isColumn, isLine } from '../elements/utils/elementTypeUtils.ts';

export const canBeAColumnChild = (element: MaybeElement) =>
  !isLine(element) && !isAnnotation(element) && !isColumn(element);
