/*
 * Shows the searched text in quotes, with a hint to try a different search.
 */
import './SearchResultsListEmpty.scss';

export const SearchResultsListEmpty = ({ query }: { query: string }) => (
  <div className="SearchResultsListEmpty">
    <div>
      No results found for <span className="query">"{query}"</span>
    </div>
    <div className="retry">Try adjusting your search</div>
  </div>
);
