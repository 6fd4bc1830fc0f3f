import { afterDrawing } from './afterDrawing.ts';

let cancelClosing: (() => void) | undefined;
/** A change of this user's own must not call off what ends the pause. */
let isPaused = false;

/** Says whether a change of an element's height is this user's doing, and so moves its neighbours. */
export const collisionDetectionManager = {
  enabled: false,
  /** Whether it is on only until what was just changed has been drawn and measured. */
  temporarilyEnabled: false,

  enableCollisionDetection(temporarily = false) {
    cancelClosing?.();
    isPaused = false;
    this.enabled = true;
    this.temporarilyEnabled = temporarily;
  },

  disableCollisionDetection() {
    this.enabled = false;
    this.temporarilyEnabled = false;
  },

  /** Switches the shifting off until what was just changed has been drawn and measured. */
  pauseCollisionDetection(shouldResume: () => boolean) {
    cancelClosing?.();
    this.disableCollisionDetection();
    isPaused = shouldResume();
    cancelClosing = afterDrawing(() => {
      isPaused = false;
      if (shouldResume()) this.enableCollisionDetection();
    });
  },

  enableCollisionDetectionTemporarily() {
    if (isPaused || (this.enabled && !this.temporarilyEnabled)) return;
    this.enableCollisionDetection(true);
    cancelClosing = afterDrawing(() => this.disableCollisionDetection());
  },
};
