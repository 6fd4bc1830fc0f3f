import { Map as ImMap } from 'immutable';
import { BoardSection } from '../../boards/boardConstants.ts';
import type { ElementId, ElementLocation, ImQVElement, ImQVElementMap, QVElement } from '../elementModel.ts';
import { toElementRecord } from '../elementRecord.ts';
import { ElementType } from '../elementTypes.ts';

type TestElement = QVElement & { id: ElementId; _id: ElementId; location: ElementLocation };

export const onCanvas = (parentId: ElementId, x = 0, y = 0, score = 0): ElementLocation => ({
  parentId,
  section: BoardSection.CANVAS,
  position: { x, y, score },
});

export const inList = (parentId: ElementId, score = 0): ElementLocation => ({
  parentId,
  section: BoardSection.INBOX,
  position: { score },
});

/** A plain element: an empty note on the canvas of "board", unless the fields say otherwise. */
export function buildElement(fields: Partial<QVElement> = {}): TestElement {
  const id = fields.id ?? fields._id ?? 'element';
  return {
    elementType: ElementType.CARD_TYPE,
    location: onCanvas('board'),
    content: {},
    meta: {},
    ...fields,
    id,
    _id: id,
  };
}

export const buildElementRecord = (fields?: Partial<QVElement>): ImQVElement => toElementRecord(buildElement(fields));

export const buildElementMap = (...elements: Partial<QVElement>[]): ImQVElementMap =>
  ImMap(elements.map(buildElement).map((element) => [element.id, toElementRecord(element)] as const));
