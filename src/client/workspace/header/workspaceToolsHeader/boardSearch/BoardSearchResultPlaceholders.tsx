import { LoadingPlaceholder } from '#client/components/loaders/LoadingPlaceholder.tsx';

/** The widths of the bars for the people who share a board. */
const USERS_WIDTHS = [9.2, 4.2, 7.2];

/** Stands in for the entries while a query runs. */
export const BoardSearchResultPlaceholders = () =>
  USERS_WIDTHS.map((usersWidth) => (
    <div key={usersWidth} className="BoardSearchResultEntry placeholder">
      <LoadingPlaceholder className="area-icon" mode="icon" width={4} height={4} borderRadius={0.8} />
      <div className="area-main">
        <LoadingPlaceholder className="area-header" width={11} height={0.8} />
        <LoadingPlaceholder width={21} height={1.2} />
        <LoadingPlaceholder width={11} height={0.8} />
      </div>
      <LoadingPlaceholder className="area-shared-users" width={usersWidth} height={1.6} borderRadius={2} />
    </div>
  ));
