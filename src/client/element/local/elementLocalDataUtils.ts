import type { MapOf } from 'immutable';

/** What only this client knows about an element. None of it is sent to the service. */
export type ElementLocalFields = {
  /** An error that was met while loading the element's preview or media. */
  error?: unknown;
  shouldLoadPreview?: boolean;
  /** The address of a new link, shown until its content is complete. */
  url?: string;
  hidden?: boolean;
  editorState?: unknown;
  suggestions?: Record<string, unknown>;
  /** The image that this one replaced while its own picture was still on its way. */
  replacedId?: string;
};

export type ElementLocalData = MapOf<ElementLocalFields>;

export const getLocalError = (data?: ElementLocalData) => data?.get('error');
export const getLocalShouldLoadPreview = (data?: ElementLocalData) => data?.get('shouldLoadPreview');
export const getLocalUrl = (data?: ElementLocalData) => data?.get('url');
export const getLocalHidden = (data?: ElementLocalData) => data?.get('hidden');
