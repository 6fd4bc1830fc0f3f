export const OPEN_COLOR_PICKER_EVENT_NAME = 'openPicker';

/** Opens the `CustomColorInput` that was given the event's target as its `openerEventTarget`. */
export class OpenColorPickerEvent extends Event {
  constructor() {
    super(OPEN_COLOR_PICKER_EVENT_NAME);
  }
}
