import type { ElementUpdateAclAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import type { ElementAcl, QVElement } from '#common/elements/elementModel.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { loadElements } from '../element/actions/elementLoadActions.ts';

/** The action that loads these elements, each filled in by `buildElement`. */
export const loadTestElements = (...elements: Partial<QVElement>[]) =>
  loadElements(Object.fromEntries(elements.map(buildElement).map((element) => [element.id, element])));

/** As the service tells of an access list that has changed. */
export const updateElementAcl = ({ id, acl }: { id: string; acl: ElementAcl }): ElementUpdateAclAction => ({
  type: ELEMENT_UPDATE_ACL,
  id,
  acl,
  timestamp: getCurrentTime(),
});
