import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { getCloneBoardIds, getHomeBoardIds } from '../elementChanges/audience.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

type Context = Pick<ServiceContext, 'elements' | 'publisher'>;

/** For what the service itself adds to an element. */
export function saveAndPublish({ elements, publisher }: Context, element: StoredElement, changes: ElementContent) {
  const { _id: id, content, meta } = element;
  const versionId = createServerVersionId(meta?.versionId);
  elements.save({ ...element, content: { ...content, ...changes }, meta: { ...meta, versionId } });
  publisher.publish([...getHomeBoardIds(elements, id), ...getCloneBoardIds(elements, id)], {
    type: ELEMENT_UPDATE,
    updates: [{ id, changes, meta: { versionId } }],
    silent: true,
  });
}
