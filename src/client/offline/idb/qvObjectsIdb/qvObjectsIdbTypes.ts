import type { DBSchema } from 'idb';
import type { QVElement } from '#common/elements/elementModel.ts';

export const QV_OBJECTS_DATABASE_NAME = 'qv-objects-idb';
export const QV_OBJECTS_DATABASE_VERSION = 1;

export const QvObjectsIdbStoreName = { ELEMENTS: 'elements' } as const;

export const QvObjectsIdbIndexName = {
  LOCATION_PARENT_ID: 'locationParentId',
  CONTENT_LINK_TO: 'contentLinkTo',
} as const;

export interface QvObjectsIdbSchema extends DBSchema {
  elements: { key: string; value: QVElement; indexes: { locationParentId: string; contentLinkTo: string } };
}
