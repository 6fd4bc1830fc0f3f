import type { ElementImage } from '../elements/elementModel.ts';

export const IMAGE_API_SEARCH_URL = 'images/search';

/** This query asks for the recommended pictures. */
export const DEFAULT_IMAGE_SEARCH_QUERY = '--default--';

export type ImageSearchResult = {
  pexelsId: string;
  description: string;
  color: string;
  width: number;
  height: number;
  image: ElementImage;
};
export type ImageSearchResponse = { results: ImageSearchResult[]; total: number };
