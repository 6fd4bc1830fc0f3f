import { useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import {
  ADMIN_SEARCH_CONTENT_TYPES,
  type AdminElement,
  MAX_CONTENT_SEARCH_RESULTS,
  type UserContentSearchResult,
} from '#common/api/adminApi.ts';
import { AdminDashboardForm, AdminField, AdminSelect, type FormValues } from '../../components/AdminDashboardForm.tsx';
import { AdminDashboardModal } from '../../components/AdminDashboardModal.tsx';
import { AdminDashboardTimestamp } from '../../components/AdminDashboardTimestamp.tsx';
import { RestoreActions } from '../../element/AdminDashboardElementActions.tsx';
import { AdminElementTable, Summary } from '../../element/AdminElementTable.tsx';
import { adminSearchUserContent } from './adminContentService.ts';
import { StatusEntries } from './StatusEntries.tsx';

const CONTENT_TYPES = {
  [ADMIN_SEARCH_CONTENT_TYPES.TITLES]: 'Titles',
  [ADMIN_SEARCH_CONTENT_TYPES.TEXT_CONTENT]: 'Texts',
  [ADMIN_SEARCH_CONTENT_TYPES.CAPTION_CONTENT]: 'Captions',
};

const ELEMENT_TYPES = {
  '': 'Any',
  BOARD: 'Board',
  CARD: 'Note',
  COLUMN: 'Column',
  DOCUMENT: 'Document',
  FILE: 'File',
  IMAGE: 'Image',
  LINK: 'Link',
  TABLE: 'Table',
  TASK: 'Task',
  TASK_LIST: 'To-do list',
};

type Access = { userId: string; reason: string };

type ResultsProps = Access & { results: UserContentSearchResult; refresh: () => Promise<void> };

function AdminUserContentSearchResults({ results, refresh, userId, reason }: ResultsProps) {
  const { searchResults, elements, ancestorIdsMap } = results;
  const [ancestorIds, setAncestorIds] = useState<string[]>();
  if (searchResults.length === 0) return <p>No results found</p>;

  const getElements = (ids: string[]) => ids.flatMap((id) => elements[id] ?? []);
  const getTime = ({ meta }: AdminElement) => meta?.modifiedTime ?? 0;
  const Status = ({ _id }: AdminElement) => <StatusEntries elements={elements} elementId={_id} userId={userId} />;
  const Ancestors = ({ _id }: AdminElement) =>
    ancestorIdsMap[_id]?.length ? (
      <span id={`ancestors-${_id}`}>
        <LinkButton className="secondary" onClick={() => setAncestorIds(ancestorIdsMap[_id])}>
          View...
        </LinkButton>
      </span>
    ) : (
      '-'
    );

  return (
    <>
      <AdminElementTable
        elements={getElements(searchResults).sort((first, second) => getTime(second) - getTime(first))}
        reason={reason}
        moreColumns={{ Ancestors, Status }}
      />
      {searchResults.length >= MAX_CONTENT_SEARCH_RESULTS && <p>Only the {searchResults.length} latest are shown.</p>}
      {ancestorIds && (
        <AdminDashboardModal
          className="AdminContentSearchResultAncestorsPopup"
          wide
          closeModal={() => setAncestorIds(undefined)}
        >
          <h1>Ancestors</h1>
          <AdminElementTable
            elements={getElements(ancestorIds).reverse()}
            reason={reason}
            columns={{
              Title: Summary,
              Created: ({ meta }) => <AdminDashboardTimestamp timestamp={meta?.createdTime} />,
              Status,
              Actions: (element) => element.location && <RestoreActions element={element} refreshGraph={refresh} />,
            }}
          />
        </AdminDashboardModal>
      )}
    </>
  );
}

export function AdminUserContentSearchForm({ userId, reason }: Access) {
  const [results, setResults] = useState<UserContentSearchResult>();
  const [query, setQuery] = useState<FormValues>({});
  const search = async (values: FormValues) => setResults(await adminSearchUserContent(userId, values, reason));

  return (
    <>
      <h2>Search content</h2>
      <AdminDashboardForm
        submitLabel="Search"
        onSubmit={(values) => {
          setResults(undefined);
          setQuery(values);
          return search(values);
        }}
      >
        <AdminField label="Search for" name="query" />
        <AdminSelect label="In" name="contentType" options={CONTENT_TYPES} />
        <AdminSelect label="Element type" name="elementType" options={ELEMENT_TYPES} />
      </AdminDashboardForm>
      {results && (
        <AdminUserContentSearchResults
          results={results}
          refresh={() => search(query)}
          userId={userId}
          reason={reason}
        />
      )}
    </>
  );
}
