import type { Map as ImMap, List, MapOf } from 'immutable';
import type { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import type { WorkspaceSection } from '../../workspace/workspaceConstants.ts';

type MeasuredBox = Rect & {
  id: string;
  workspaceSection?: WorkspaceSection;
  section?: BoardSection;
  elementType?: ElementType;
};

/** Where an element was last seen, in pixels of the canvas document at zoom 1. */
export type ElementMeasurement = MeasuredBox & {
  /** From the top left corner to the point that lines aim at. */
  originOffset: Point;
  /** The boxes that make up the element: its own, and the title's under an icon. */
  rects: Rect[];
};

export type ImElementMeasurement = MapOf<MeasuredBox & { originOffset: MapOf<Point>; rects: List<MapOf<Rect>> }>;

/** Holds only the elements that are drawn at present. */
export type MeasurementsMap = ImMap<string, ImElementMeasurement>;

export type MeasurementsState = MapOf<{ elementMeasurements: MeasurementsMap }>;
