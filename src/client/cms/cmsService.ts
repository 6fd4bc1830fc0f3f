/*
 * Fetches a CMS entry over HTTP as an async resource identified by the entry's name.
 */
import { mapValues } from 'es-toolkit';
import { SECOND } from '#common/utils/timeUtil.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../utils/services/http/http.ts';

const TIMEOUT = 15 * SECOND;
const RETRIES = 3;

type CmsQuery = Record<string, string | number | boolean | string[] | undefined>;

/**
 * A list is sent as one value, so ['a', 'b'] becomes "a,b"; undefined passes through as it is.
 */
const joinLists = (query: CmsQuery) => mapValues(query, (value) => (Array.isArray(value) ? value.join(',') : value));

/** The entry's name is the rest of the route, and may hold a slash. */
export const fetchCmsData =
  (name: string, force = false) =>
  (query: CmsQuery = {}) => {
    // Handed over unstarted, so asyncResource calls it; only the name, not the query, serves as
    // the id.
    const request = () => http({ url: `cms/${name}`, params: joinLists(query), timeout: TIMEOUT, retry: RETRIES });
    return asyncResource(AsyncResourceType.cms, name, force)(request);
  };
