import { LabeledSettingsRow } from '../debugInputs.tsx';

export const MobileDebugToolPopup = () => (
  <LabeledSettingsRow label="Simulate bottom safe area" toolProp="simulateCapacitorSafeAreaBottom" color="blue" />
);
