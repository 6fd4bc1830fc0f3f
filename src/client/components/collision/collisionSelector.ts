import type { RootState } from '../../store/storeTypes.ts';

export function getCollisionElementOriginalLocationY(state: RootState, { elementId }: { elementId: string }) {
  const y = state.get('app').get('collision').get('originalLocation').get(elementId)?.position?.y;
  return typeof y === 'number' ? y : undefined;
}
