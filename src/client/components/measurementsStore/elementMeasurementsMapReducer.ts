import { List, Map } from 'immutable';
import type { MeasurementsAction } from './measurementsActions.ts';
import { MEASUREMENT_REMOVE, MEASUREMENT_SET } from './measurementsConstants.ts';
import type { ElementMeasurement, ImElementMeasurement, MeasurementsMap } from './measurementsTypes.ts';

const toRecord = ({ originOffset, rects, ...box }: ElementMeasurement): ImElementMeasurement =>
  Map({ ...box, originOffset: Map(originOffset), rects: List(rects.map((rect) => Map(rect))) });

export function elementMeasurementsMapReducer(
  state: MeasurementsMap = Map(),
  action: MeasurementsAction,
): MeasurementsMap {
  switch (action.type) {
    case MEASUREMENT_SET:
      return state.set(action.id, toRecord(action.measurements));
    case MEASUREMENT_REMOVE:
      return state.delete(action.id);
    default:
      return state;
  }
}
