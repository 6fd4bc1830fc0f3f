import { getCurrentTime } from '../utils/timeUtil.ts';
import type { ElementContent, QVElement } from './elementModel.ts';
import type { ElementType } from './elementTypes.ts';

export type ElementCreationArgs = Partial<Omit<QVElement, '_id'>> & { timestamp?: number };
export type ObjectConstructorFn = (args: ElementCreationArgs) => QVElement;

/** The first step of every type's constructor. The other fields of a creation steer the action and are not stored. */
const elementConstructor = ({
  id,
  location,
  content,
  timestamp,
  temp,
  meta,
}: ElementCreationArgs): Omit<QVElement, 'elementType'> => ({
  ...(id !== undefined && { id }),
  ...(location && { location }),
  ...(content && { content }),
  ...(temp !== undefined && { temp }),
  meta: { ...meta, modifiedTime: timestamp || getCurrentTime() },
});

/** Makes the constructor of a type, which lays the given content over the type's defaults, one level deep. */
export const createObjectConstructor =
  (elementType: ElementType, getDefaultContent?: (args: ElementCreationArgs) => ElementContent): ObjectConstructorFn =>
  (args) => ({
    ...elementConstructor(args),
    elementType,
    ...(getDefaultContent && { content: { ...getDefaultContent(args), ...args.content } }),
  });
