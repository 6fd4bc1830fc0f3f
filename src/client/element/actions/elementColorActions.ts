import { toSwatchColorContent } from '#common/colorSwatches/colorSwatchContent.ts';
import { BACKGROUND_COLORS, COLOR_SPACES } from '#common/colors/colorConstants.ts';
import { getColorSpace } from '#common/colors/colorConversionUtil.ts';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import {
  getBackground,
  getColor,
  getContentField,
  getContentKeys,
  getElementId,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isCard, isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { sendFeatureEvent } from '../../analytics/analyticsGateway.ts';
import { logger } from '../../logger/logger.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { getFeatureData, getIsFeatureEnabled } from '../feature/elementFeatureUtils.ts';
import { getSelectedRenderedElements } from '../selection/selectedElementsSelector.ts';
import { updateMultipleElements } from './elementUpdateActions.ts';

/** A preset's name or a colour text; null for no colour. */
type StoredColor = string | null;

/** The elements to colour; when not given, the store's selection. */
type Elements = Iterable<ImQVElement> | undefined;

const altersContent = (element: ImQVElement, changes: ElementChanges) =>
  getContentKeys(changes).some((key) => !deepEqual(getContentField(element, key) ?? null, changes[key]));

/** Updates the elements in one undo step, and in none when every element looks that way already. */
const updateEach =
  (elements: Elements, getChanges: (element: ImQVElement) => ElementChanges, transactionId?: number): AppThunk =>
  (dispatch, getState) => {
    const updates = [...(elements ?? getSelectedRenderedElements(getState()))].flatMap((element) => {
      const id = getElementId(element);
      const changes = getChanges(element);
      return id && altersContent(element, changes) ? [{ id, changes }] : [];
    });
    if (updates.length > 0) dispatch(updateMultipleElements({ updates, transactionId }));
    if (updates.some(({ changes }) => ELEMENT_FEATURES.TRANSPARENT in changes))
      sendFeatureEvent('Edited element', 'TRANSPARENT');
  };

function getTransparencyChanges(element: ImQVElement, enabled: boolean): ElementChanges {
  const feature = ELEMENT_FEATURES.TRANSPARENT;
  if (getIsFeatureEnabled(feature, element) === enabled) return {};
  return { [feature]: { ...getFeatureData(feature, element), enabled } };
}

type ColorUpdate = {
  color: StoredColor;
  /** Only boards take a second colour here: a note's goes with its background. */
  secondaryColor?: StoredColor;
  /** Whether a swatch keeps its notation. If not, it takes the one in which `color` is written. */
  useExistingColorSpace?: boolean;
  selectedElements?: Elements;
};

function getColorChanges(element: ImQVElement, update: ColorUpdate): ElementChanges {
  const { color, secondaryColor = null, useExistingColorSpace = true } = update;

  if (isColorSwatch(element)) {
    const space = useExistingColorSpace ? (getColorSpace(getColor(element)) ?? COLOR_SPACES.HEX) : undefined;
    return toSwatchColorContent(color, space);
  }
  if (isBoardLike(element)) return { color, secondaryColor };
  // A note without paper has no edge to show a strip on.
  return { color, ...(color && getTransparencyChanges(element, false)) };
}

export const updateSelectedElementsColor =
  (update: ColorUpdate): AppThunk =>
  (dispatch, getState) => {
    const elements = [...(update.selectedElements ?? getSelectedRenderedElements(getState()))];
    const transactionId = getGestureTransactionId(getState());
    dispatch(updateEach(elements, (element) => getColorChanges(element, update), transactionId));

    const swatches = elements.filter(isColorSwatch);
    if (swatches.length === 0) return;
    // Names are loaded on demand: their table is large, and only swatches need it.
    loadOnceServed(() => import('../colorSwatch/colorSwatchNaming.ts'))
      .then(({ renameRecoloredSwatches }) => dispatch(renameRecoloredSwatches(swatches, transactionId)))
      .catch((error) => logger.error('Failed to load the colour names', error));
  };

export const updateSelectedElementsBackgroundColor = (
  color: StoredColor,
  secondaryColor: StoredColor = null,
  selectedElements?: Elements,
) =>
  updateEach(selectedElements, (element) => {
    const isTransparent = color === BACKGROUND_COLORS.TRANSPARENT.name;
    const background = color && !isTransparent ? { ...getBackground(element), color } : null;
    return {
      background,
      ...(isCard(element) && { secondaryColor, ...getTransparencyChanges(element, isTransparent) }),
    };
  });

export const updateSelectedElementsSecondaryColor = (update: {
  secondaryColor: StoredColor;
  selectedElements?: Elements;
}) => updateEach(update.selectedElements, () => ({ secondaryColor: update.secondaryColor }));
