import type { Map as ImMap } from 'immutable';
import type { BoardSection, InboxState, RootBoardType } from '../boards/boardConstants.ts';
import type { BoardIcon } from '../icons/iconTypes.ts';
import type { ElementDisplayMode } from './elementConstants.ts';
import type { ElementType } from './elementTypes.ts';

/** An id is in base 62: six characters of creation time in seconds, six of client id, two of tick. */
export type ElementId = string;

export type ElementPosition = {
  /** `x` and `y` are grid units on a canvas; a CSS length for an element that is attached to another. */
  x?: number | string;
  y?: number | string;
  /** The score orders a list from top to bottom and a canvas from back to front. */
  score?: number;
  /** A requested place in a list, until it has been turned into a score. */
  index?: number;
  addedDate?: number;
  addedBy?: string;
  /** Where something in the trash lay before, or something in a list that was a board. */
  formerPlace?: ElementLocation;
};

export type ElementLocation = {
  parentId: ElementId;
  section: BoardSection;
  position?: ElementPosition;
};

export type ElementMeta = {
  creator?: string;
  createdTime?: number;
  modifiedBy?: string;
  modifiedTime?: number;
  platform?: string;
  versionId?: string;
  modifiedVersionId?: string;
  /** The type of a user's root board, written by the service. Other boards have none. */
  rootBoardType?: RootBoardType;
  safeToDelete?: boolean;
  /** Who answers for a clone, when that is not its creator; written by the service. */
  vouchedBy?: string;
  /** Stands on what has come with a copy of a board, a list or a thread; written by the service. */
  copyMark?: string;
};

/** An access list leads from a user id or ACL id to a permission value. */
export type ElementAcl = Record<string, number>;

/** Text in the block format or the node format. The editors own the two shapes. */
export type RichText = object;

export type ElementImage = {
  width?: number;
  height?: number;
  thumb?: string;
  regular?: string;
  large?: string;
  huge?: string;
  original?: string;
  transparent?: boolean;
  colors?: string[];
  keywords?: string[];
  hasError?: boolean;
};

export type ElementFile = { filename?: string; type?: string; size?: number; url?: string; mime?: string };
/** In a link to a film, `url` is where the film lies. */
type ElementMedia = { width?: number; height?: number; html?: string; url?: string };
/** One end of a line. `x` and `y` are grid units from the line's position; an attached end follows its element. */
export type LineEdge = {
  x?: number;
  y?: number;
  elementId?: ElementId | null;
  snapped?: boolean;
  /** Whether the line ends at a point inside its element, not at the outline. */
  fixed?: boolean;
  /** The point inside, from the element's corner and in its widths, so that it stays on its spot of a picture. */
  pin?: { x: number; y: number };
};

/** The content fields that are read across element types. Each type adds its own, in the module that registers it. */
export interface ContentFields {
  title: string;
  textContent: RichText | string;
  caption: RichText | string;
  showCaption: boolean;
  showTitle: boolean;
  showMedia: boolean;
  displayMode: ElementDisplayMode;
  width: number;
  height: number;
  locked: boolean;
  collapsed: boolean;
  color: string;
  secondaryColor: string;
  background: { color?: string | null; showGrid?: boolean | null };
  icon: BoardIcon;
  image: ElementImage;
  file: ElementFile;
  media: ElementMedia;
  mediaType: string;
  url: string;
  linkTo: ElementId;
  /** The link through which an alias opens its board. */
  permissionId: string;
  hasClones: boolean;
  threadId: string;
  canvasOrigin: { x: number; y: number };
  inbox: InboxState;
  showWelcomeMessage: boolean;
  welcomeMessage: string;
  welcomeMessageModifierId: string;
  defaultColorPalette: readonly string[];
  start: LineEdge;
  end: LineEdge;
  reactions: unknown;
  autoHeight: boolean;
  minHeight: number;
  maxHeight: number;
  captionModified: unknown;
  conversionPostponed: unknown;
  /** A suggestion that was answered, or a look that a suggestion can bring, by its name. */
  document: unknown;
  clone: unknown;
  description: unknown;
  transparent: unknown;
  'header-card': unknown;
}

export type ContentKey = keyof ContentFields;

/** Null is a stored value. */
export type ElementContent = { [Key in keyof ContentFields]?: ContentFields[Key] | null };

/** An element as plain data. The service names the id `_id`, the constructors name it `id`. */
export type QVElement = {
  id?: ElementId;
  _id?: ElementId;
  elementType: ElementType;
  /** Root boards have none. */
  location?: ElementLocation;
  content?: ElementContent;
  meta?: ElementMeta;
  acl?: ElementAcl;
  temp?: boolean;
};

/** An element in the store: made by `toElementRecord`, read through the accessors of `utils`. */
export type ImQVElement = ImMap<string, unknown>;
export type ImQVElementMap = ImMap<ElementId, ImQVElement>;

/** The accessors read a record of the store, a plain one, a summary, or an action with the fields of an element. */
export type ElementLike = ImQVElement | Partial<QVElement>;
export type MaybeElement = ElementLike | null | undefined;
