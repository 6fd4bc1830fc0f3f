let holder: object | undefined;
let silenceHolder: (() => void) | undefined;

/** One player sounds at a time: whoever begins silences the one before. */
export function claimSound(player: object, silence: () => void) {
  if (holder !== player) silenceHolder?.();
  holder = player;
  silenceHolder = silence;
}
