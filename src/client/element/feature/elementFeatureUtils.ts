import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementFeature } from './elementFeatureConstants.ts';

export type FeatureData = { enabled?: boolean; suggestionAck?: boolean };

export const getIsFeatureEnabled = (feature: ElementFeature, element: MaybeElement) =>
  !!getContentField<FeatureData>(element, feature)?.enabled;

/** A feature is offered until it is on, or the user has answered. */
export const shouldShowFeatureSuggestion = (feature: ElementFeature, element: MaybeElement) =>
  !getIsFeatureEnabled(feature, element) && !getContentField<FeatureData>(element, feature)?.suggestionAck;
