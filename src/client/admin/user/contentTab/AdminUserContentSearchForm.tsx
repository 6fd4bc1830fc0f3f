import { useState } from 'react';
import {
  ADMIN_SEARCH_CONTENT_TYPES,
  type AdminElement,
  MAX_CONTENT_SEARCH_RESULTS,
  type UserContentSearchResult,
} from '#common/api/adminApi.ts';
import { LinkButton } from '../../../components/buttons/LinkButton.tsx';
import { AdminDashboardForm, AdminField, AdminSelect } from '../../components/AdminDashboardForm.tsx';
import { AdminDashboardModal } from '../../components/AdminDashboardModal.tsx';
import { AdminElementTable } from '../../element/AdminElementTable.tsx';
import { adminSearchUserContent } from './adminContentService.ts';
import { getStatusMarks } from './getStatusMarks.ts';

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

function AdminUserContentSearchResults({ results, userId, reason }: Access & { results: UserContentSearchResult }) {
  const { searchResults, elements, ancestorIdsMap } = results;
  const [ancestorIds, setAncestorIds] = useState<string[]>();
  if (searchResults.length === 0) return <p>No results found</p>;

  const getElements = (ids: string[]) => ids.flatMap((id) => elements[id] ?? []);
  const getTime = ({ meta }: AdminElement) => meta?.modifiedTime ?? 0;
  const Status = ({ _id }: AdminElement) => getStatusMarks(elements, _id, userId).join(', ');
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
          <AdminElementTable elements={getElements(ancestorIds).reverse()} reason={reason} moreColumns={{ Status }} />
        </AdminDashboardModal>
      )}
    </>
  );
}

export function AdminUserContentSearchForm({ userId, reason }: Access) {
  const [results, setResults] = useState<UserContentSearchResult>();

  return (
    <>
      <h2>Search content</h2>
      <AdminDashboardForm
        submitLabel="Search"
        onSubmit={async (query) => {
          setResults(undefined);
          setResults(await adminSearchUserContent(userId, query, reason));
        }}
      >
        <AdminField label="Search for" name="query" />
        <AdminSelect label="In" name="contentType" options={CONTENT_TYPES} />
        <AdminSelect label="Element type" name="elementType" options={ELEMENT_TYPES} />
      </AdminDashboardForm>
      {results && <AdminUserContentSearchResults results={results} userId={userId} reason={reason} />}
    </>
  );
}
