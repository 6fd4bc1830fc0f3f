import { LoadingPlaceholder } from '../../../../components/loaders/LoadingPlaceholder.tsx';

const TITLE_WIDTHS = [18, 12, 15];

/** Stands in for the entries while a query runs. */
export const BoardSearchResultPlaceholders = () =>
  TITLE_WIDTHS.map((width) => (
    <div key={width} className="BoardSearchResultEntry placeholder">
      <LoadingPlaceholder mode="icon" width={4} height={4} borderRadius={0.8} />
      <div className="area-main">
        <LoadingPlaceholder width={width} height={1.2} />
        <LoadingPlaceholder width={9} height={0.8} />
      </div>
    </div>
  ));
