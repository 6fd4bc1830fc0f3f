const SUSPICION_LEVEL = { LOW: 1, MEDIUM: 6, HIGH: 11 } as const;

export function convertSuspicionRatingIntoText(rating: number) {
  if (rating < SUSPICION_LEVEL.LOW) return 'None';
  if (rating < SUSPICION_LEVEL.MEDIUM) return 'Low';
  return rating < SUSPICION_LEVEL.HIGH ? 'Medium' : 'High';
}
