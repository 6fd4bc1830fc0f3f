/** Any other mode is a text that the user has searched for. */
export const IconPopupMode = { DEFAULT: '___default___', LETTERS: '___letters___', IMAGES: '___images___' } as const;

export const RECOMMENDED_CATEGORY = { slug: IconPopupMode.DEFAULT, title: 'Recommended' };
export const LETTERS_CATEGORY = { slug: IconPopupMode.LETTERS, title: 'Letters & numbers' };
export const IMAGES_CATEGORY = { slug: IconPopupMode.IMAGES, title: 'Upload an image' };

export const ICON_POPUP_SET_MODE = 'ICON_POPUP_SET_MODE';
export const ICON_SEARCH_SUBMIT = 'ICON_SEARCH_SUBMIT';
export const ICON_SEARCH_SUCCESS = 'ICON_SEARCH_SUCCESS';
export const ICON_SEARCH_FAILURE = 'ICON_SEARCH_FAILURE';
