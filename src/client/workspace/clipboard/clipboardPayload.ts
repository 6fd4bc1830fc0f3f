import { isPlainObject } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { localStorageService } from '../../utils/services/localStorage/localStorage.ts';
import type { ClipboardElement, ClipboardSave } from './clipboardActions.ts';
import { PENDING_CUT_KEY } from './clipboardConstants.ts';

const MAX_PAYLOAD_LENGTH = 8_000_000;

const toFields = (value: unknown): Record<string, unknown> => (isPlainObject(value) ? value : {});
const toNumber = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0);

const isKnownType = (type: unknown): type is ElementType =>
  typeof type === 'string' && !isSkeleton(type) && Boolean(getElementTypeDefinition(type as ElementType));

function parseElement(value: unknown): ClipboardElement | [] {
  const { id, elementType, location, content } = toFields(value);
  if (typeof id !== 'string' || !isKnownType(elementType)) return [];

  const { parentId, section, position } = toFields(location);
  const { x, y } = toFields(position);
  const place = {
    parentId: typeof parentId === 'string' ? parentId : '',
    section: BoardSection.CANVAS,
    position: { x: toNumber(x), y: toNumber(y) },
  };
  return { id, elementType, content: toFields(content), ...(section === BoardSection.CANVAS && { location: place }) };
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Any page or program can write this type, so only what a copy needs is taken over. Only another tab can have cut it. */
export function parseClipboardPayload(text: string): ClipboardSave | undefined {
  if (text.length > MAX_PAYLOAD_LENGTH) throw new Error('The copied elements are too long to be read.');
  const { saveId, elements, elementsBoundingRect } = toFields(parseJson(text));
  if (!saveId || typeof saveId !== 'string' || !Array.isArray(elements)) return undefined;

  const rect = toFields(elementsBoundingRect);
  const [x, y, width, height] = [rect.x, rect.y, rect.width, rect.height].map(toNumber);
  return {
    saveId,
    operation: localStorageService.getItem(PENDING_CUT_KEY) === saveId ? 'cut' : 'copy',
    elements: elements.flatMap(parseElement),
    elementsBoundingRect: asRect({ x, y, width, height }),
  };
}
