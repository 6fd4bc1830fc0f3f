/*
 * Builds predicates that compare one value in a component's previous and next props. A comparison
 * is wrapped in two steps: the first call fixes where to read, the second takes the two props
 * objects. The variants for a single prop name go through the deep ones with a path of one step,
 * so both kinds judge values alike.
 */
import { propIn } from '#common/utils/immutableHelper.ts';

type Comparison = (previous: unknown, next: unknown) => boolean;
type Path = readonly (string | number)[];

/**
 * Compares by identity: a rebuilt array with equal contents counts as changed.
 */
const hasChangedComparisonFn: Comparison = (previous, next) => previous !== next;
const hasNotChangedComparisonFn: Comparison = (previous, next) => previous === next;
/**
 * This one and those below go by truthiness, so 'a' to '' counts as no longer, while 0 to null
 * does not.
 */
const noLongerComparisonFn: Comparison = (previous, next) => !!previous && !next;
const nowComparisonFn: Comparison = (previous, next) => !previous && !!next;
const stayedTrueComparisonFn: Comparison = (previous, next) => !!previous && !!next;
const stayedFalseComparisonFn: Comparison = (previous, next) => !previous && !next;

const deepPropComparison = (compare: Comparison) => (path: Path) => (previousProps: object, nextProps: object) =>
  compare(propIn(path, previousProps), propIn(path, nextProps));

const simplePropComparison = (compare: Comparison) => (name: string) => deepPropComparison(compare)([name]);

export const hasChanged = simplePropComparison(hasChangedComparisonFn);
export const hasNotChanged = simplePropComparison(hasNotChangedComparisonFn);
export const noLonger = simplePropComparison(noLongerComparisonFn);
export const now = simplePropComparison(nowComparisonFn);
export const stayedTrue = simplePropComparison(stayedTrueComparisonFn);
export const stayedFalse = simplePropComparison(stayedFalseComparisonFn);

export const deepPropHasChanged = deepPropComparison(hasChangedComparisonFn);
export const deepPropHasNotChanged = deepPropComparison(hasNotChangedComparisonFn);
export const deepPropNoLonger = deepPropComparison(noLongerComparisonFn);
export const deepPropNow = deepPropComparison(nowComparisonFn);
export const deepPropStayedTrue = deepPropComparison(stayedTrueComparisonFn);
export const deepPropStayedFalse = deepPropComparison(stayedFalseComparisonFn);
