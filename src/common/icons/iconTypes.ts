import type { BoardIconType } from './iconConstants.ts';

/** What stands for a board: a drawn picture or a few letters. As element content, it may come from any editor. */
export type BoardIcon = {
  type?: BoardIconType;
  id?: string | number;
  name?: string;
  /** The picture's markup, in Base64. */
  svg?: string;
  png?: string;
  string?: string;
  /** True while a picture is being looked for. */
  fetching?: boolean;
};

export type IconSearchAnswer = { icons: BoardIcon[] };
