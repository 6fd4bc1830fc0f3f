export const isScreenLandscape = (orientation: string) =>
  orientation === 'landscape-primary' || orientation === 'landscape-secondary';
