import type { ComponentType } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getApplicationTypeSelector } from '../platformSelector.ts';

type ApplicationTypeSwitchProps = { components: Partial<Record<string, ComponentType>> };

/** Draws the view for the kind of application that this is, or else the "default" one. */
export function ApplicationTypeSwitch({ components }: ApplicationTypeSwitchProps) {
  const appType = useAppSelector(getApplicationTypeSelector);
  const View = components[appType] ?? components.default;
  return View && <View />;
}
