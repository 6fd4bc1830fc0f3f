import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementFeature } from './elementFeatureConstants.ts';

export type FeatureData = { enabled?: boolean; suggestionAck?: boolean };

export const getFeatureData = (feature: ElementFeature, element: MaybeElement) =>
  getContentField<FeatureData>(element, feature);

export const getIsFeatureEnabled = (feature: ElementFeature, element: MaybeElement) =>
  !!getFeatureData(feature, element)?.enabled;

const getIsFeatureSuggestionAcknowledged = (feature: ElementFeature, element: MaybeElement) =>
  !!getFeatureData(feature, element)?.suggestionAck;

/** A feature is offered until it is on, or the user has answered. */
export const shouldShowFeatureSuggestion = (feature: ElementFeature, element: MaybeElement) =>
  !getIsFeatureEnabled(feature, element) && !getIsFeatureSuggestionAcknowledged(feature, element);
