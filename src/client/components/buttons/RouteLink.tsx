/*
 * A routing link that can keep the current query.
 */
import { Link, type LinkProps } from '../../routing/Link.tsx';
import { classNames } from '../../utils/classNames.ts';

type RouteLinkProps = LinkProps & {
  location?: { search: string };
  /** Carries the query of `location` over to the target. */
  keepParams?: boolean;
};

/**
 * '/a' with the search '?q=1' gives '/a?q=1'; the two are merely joined, so `to` should bring no
 * query itself.
 */
export const RouteLink = ({ to, location, keepParams, className, ...props }: RouteLinkProps) => (
  <Link
    {...props}
    to={keepParams && location ? to + location.search : to}
    className={classNames('RouteLink', className)}
  />
);
