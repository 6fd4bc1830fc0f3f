import { Icon } from '#client/components/icons/Icon.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { BreadcrumbEntry } from './BreadcrumbEntry.tsx';
import { BreadcrumbTruncateUtil } from './BreadcrumbTruncateUtil.tsx';
import { getBreadcrumbPath, getTruncatedEntries } from './breadcrumbListSelector.ts';
import './BreadcrumbList.scss';

type BreadcrumbListProps = {
  /** Board ids, from the top down. */
  path: readonly string[];
  availableWidth: number;
  /** Shown on the first entry. */
  isBusy: boolean;
};

export function BreadcrumbList({ path, availableWidth, isBusy }: BreadcrumbListProps) {
  const entries = useAppSelector((state) => getBreadcrumbPath(state, { path }));
  const truncated = getTruncatedEntries(entries, availableWidth);
  const [first] = entries;
  const separator = <Icon name="chevron-right" />;

  return (
    <ol className="BreadcrumbList">
      {first && (
        <li>
          <BreadcrumbEntry entry={first} isLoading={isBusy} />
        </li>
      )}
      {truncated.length > 0 && (
        <li className="truncated">
          {separator}
          <BreadcrumbTruncateUtil entries={truncated} />
        </li>
      )}
      {entries.slice(1 + truncated.length).map((entry) => (
        <li key={entry.elementId}>
          {separator}
          <BreadcrumbEntry entry={entry} />
        </li>
      ))}
    </ol>
  );
}
