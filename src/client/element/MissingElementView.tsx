import { useEffect } from 'react';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { logger } from '../logger/logger.ts';
import type { ElementViewProps } from './elementViewTypes.ts';

/** Stands in for a type that has registered no view. */
export function MissingElementView({ elementId, element }: ElementViewProps) {
  const elementType = getElementType(element);
  useEffect(() => {
    logger.warn('Unable to find a display element for:', { id: elementId, elementType });
  }, [elementId, elementType]);
  return null;
}
