import type { ElementCreationArgs, ObjectConstructorFn } from './elementConstructor.ts';
import type { ContentTest, TextReader } from './elementContentQueries.ts';
import type { MaybeElement, QVElement } from './elementModel.ts';
import type { ElementType } from './elementTypes.ts';

/**
 * Views and tools exist only in the window, which gives their types by augmenting this interface with
 * `container`, `presentational`, `modal`, `features`, `tooltip`, `tool`, `creationTool` and `earlyTyping`.
 */
export interface ElementViewTypes {
  [role: string]: unknown;
}

type Tools = readonly ElementViewTypes['tool'][];
type EditingState = 'editing' | 'editingRange';

/** Toolbar tools by state. A list under a state and an editor key ("editing_CAPTION") replaces the general one. */
type ElementTools = Partial<Record<'selected' | EditingState | `${EditingState}_${string}`, Tools>>;

/** What every process knows of a type. */
type ElementTypeRules = {
  elementType: ElementType;
  objectConstructorFn: ObjectConstructorFn;
  displayName: string;
  displayNamePlural?: string;
  /**
   * What a search looks through, besides the words in fields of their own (`readOwnWords`). It finds a text that was
   * stored before only after a migration like that for tables.
   */
  searchedTexts: readonly TextReader[];
  /** Whether the trash shows it, as something that may be wanted back. */
  isWorthRestoring: ContentTest;
  /** Whether a deletion passes the trash by. This is not the opposite: a colour swatch is both, and a to-do neither. */
  isDeletedForGood: ContentTest;
  editPermission?: number;
  savePermission?: number;
};

/** What the window needs besides. */
type ElementTypeViews = {
  containerComponent: ElementViewTypes['container'];
  presentationalComponent: ElementViewTypes['presentational'];
  /** The height in grid units, at the given width, of an element that has not been drawn yet. */
  estimateHeight: (element: MaybeElement, width: number) => number;
  /** The key of the editor that a double click opens. */
  mainEditorKey: string;
  /** The type's name in the table of creation tools; null when the toolbar makes none. */
  creationTool: ElementViewTypes['creationTool'] | null;
  /** The width in grid units of an element that has none of its own. */
  defaultWidth?: number;
  modalComponent?: ElementViewTypes['modal'];
  modalSheetComponent?: ElementViewTypes['modal'];
  features?: ElementViewTypes['features'];
  tooltip?: ElementViewTypes['tooltip'];
  showTool?: boolean;
  /** Whether the element grows only for as long as it is edited, so that its neighbours need not make room. */
  keepsBoxWhileEdited?: (element: MaybeElement) => boolean;
  tools?: ElementTools;
  /** Fetches all that a new element needs to take the first key. */
  preloadEditing?: () => Promise<unknown>;
  /**
   * What becomes of keys that are typed before the views have loaded, by editor key; null where the views are always at
   * hand, or nothing is typed into them.
   */
  earlyTyping: Partial<Record<string, ElementViewTypes['earlyTyping']>> | null;
};

type ElementTypeDefinition = ElementTypeRules & Partial<ElementTypeViews>;

type TypeKey = ElementType | undefined;
type EditorKey = string | null;

const NO_TOOLS: Tools = [];

// The registry has no prototype, because types arrive from outside: "constructor" must not look registered.
export const registeredElementTypes: Partial<Record<ElementType, ElementTypeDefinition>> = Object.create(null);

/** A second registration of a type replaces the first. */
function registerElementType(definition: ElementTypeDefinition): void {
  registeredElementTypes[definition.elementType] = definition;
}

/** Makes the function that registers a type: bare in the shell and the service, with views and tools in the window. */
export const defineElementType = (rules: ElementTypeRules) => (views?: ElementTypeViews & Partial<ElementTypeRules>) =>
  registerElementType({ ...rules, ...views });

export const getElementTypeDefinition = (type: TypeKey) => type && registeredElementTypes[type];

/** Answers undefined for a type that is not registered. */
export const createElementObject = (args: ElementCreationArgs): QVElement | undefined =>
  getElementTypeDefinition(args.elementType)?.objectConstructorFn(args);

export const getElementDisplayName = (type: TypeKey) => getElementTypeDefinition(type)?.displayName;
export const getElementDisplayNamePlural = (type: TypeKey) => getElementTypeDefinition(type)?.displayNamePlural;

export const getContainerComponent = (type: TypeKey) => getElementTypeDefinition(type)?.containerComponent;
export const getPresentationalComponent = (type: TypeKey) => getElementTypeDefinition(type)?.presentationalComponent;
export const getModalComponent = (type: TypeKey) => getElementTypeDefinition(type)?.modalComponent;
export const getModalSheetComponent = (type: TypeKey) => getElementTypeDefinition(type)?.modalSheetComponent;

function getEditorTools(state: EditingState, type: TypeKey, editorKey?: EditorKey): Tools {
  const tools = getElementTypeDefinition(type)?.tools;
  return tools?.[`${state}_${editorKey}`] ?? tools?.[state] ?? NO_TOOLS;
}

export const getSelectedTools = (type: TypeKey): Tools => getElementTypeDefinition(type)?.tools?.selected ?? NO_TOOLS;
export const getEditingTools = (type: TypeKey, editorKey?: EditorKey) => getEditorTools('editing', type, editorKey);
export const getEditingRangeTools = (type: TypeKey, editorKey?: EditorKey) =>
  getEditorTools('editingRange', type, editorKey);
