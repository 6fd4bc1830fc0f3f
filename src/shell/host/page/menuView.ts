// Runs in the window as source text, like all of this folder: no imports of values, no other names of the module.
import type { Line } from '../bridge.ts';
import type { Accelerators, MenuItem } from '../menu.ts';

/** An application window has no menu bar: a button in the corner opens the menus, and so does F10. */
export function drawMenu({ post, listen }: Line, root: ShadowRoot) {
  const create = (tag: string, properties: Partial<HTMLElement>, ...children: (Node | string)[]) => {
    const node = Object.assign(document.createElement(tag), properties);
    node.append(...children);
    return node;
  };
  const button = create('button', { className: 'menu-button', ariaLabel: 'Application menu', ariaHasPopup: 'menu' });
  const frame = create('div', { className: 'menu' }, button);
  let focusBefore: Element | null = null;

  const isExpanded = (opener: Element) => opener.ariaExpanded === 'true';
  const listEntries = (list?: Element | null) => [
    ...(list?.querySelectorAll<HTMLElement>(':scope > * > button') ?? []),
  ];

  function collapse(within: Element) {
    for (const opener of within.querySelectorAll('[aria-haspopup]')) opener.ariaExpanded = 'false';
  }

  function expand(opener: HTMLElement) {
    collapse(opener.closest('[role=menu]') ?? frame);
    opener.ariaExpanded = 'true';
  }

  function enter(opener: HTMLElement) {
    expand(opener);
    listEntries(opener.nextElementSibling)[0]?.focus();
  }

  /** The edit entries act on what had the focus. */
  function close() {
    if (!isExpanded(button)) return;
    if (root.activeElement && focusBefore instanceof HTMLElement) focusBefore.focus({ preventScroll: true });
    (root.activeElement as HTMLElement | null)?.blur();
    collapse(frame);
  }

  function drawItem(item: MenuItem): HTMLElement {
    if (item === 'separator') return create('hr', {});
    const { id, label, keysLabel = '', checked, submenu } = item;
    const role = checked === undefined ? 'menuitem' : 'menuitemcheckbox';
    const keys = create('kbd', { ariaHidden: 'true' }, keysLabel);
    const entry = create('button', { role, tabIndex: -1, ariaChecked: checked?.toString() ?? null }, label, keys);
    if (submenu) {
      entry.ariaHasPopup = 'menu';
      entry.onpointerenter = () => expand(entry);
      entry.onclick = ({ detail }) => (detail ? expand(entry) : enter(entry));
      return create('div', { role: 'none' }, entry, drawList(submenu));
    }
    entry.onclick = () => {
      close();
      post({ channel: 'menu', payload: id });
    };
    return create('div', { role: 'none' }, entry);
  }

  const drawList = (items: MenuItem[]) => create('div', { role: 'menu' }, ...items.map(drawItem));

  function moveByKey(key: string) {
    const focused = root.activeElement as HTMLElement | null;
    const list = focused?.closest('[role=menu]');
    const entries = listEntries(list);
    const step = (distance: number) => entries.at((entries.indexOf(focused ?? button) + distance) % entries.length);
    const isSideways = key === 'ArrowLeft' || key === 'ArrowRight';

    if (key === 'Escape' || key === 'F10' || key === 'Tab') close();
    else if (!focused || !list) enter(button);
    else if (key === 'ArrowDown' || key === 'ArrowUp') step(key === 'ArrowDown' ? 1 : -1)?.focus();
    else if (key === 'Enter' || key === ' ' || (isSideways && focused.ariaHasPopup)) focused.click();
    else if (isSideways) {
      (list.previousElementSibling as HTMLElement).focus();
      collapse(button.nextElementSibling ?? frame);
    }
  }

  function handleKey(event: KeyboardEvent) {
    const opensByKey = event.key === 'F10' ? !event.shiftKey : root.activeElement === button && event.key === 'Enter';
    if (!isExpanded(button) && !opensByKey) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!isExpanded(button) || !root.activeElement) focusBefore = document.activeElement;
    if (isExpanded(button)) moveByKey(event.key);
    else enter(button);
  }

  button.onclick = () => (isExpanded(button) ? close() : expand(button));
  // The focus stays in the text that is being edited.
  frame.onmousedown = (event) => event.preventDefault();
  addEventListener('keydown', handleKey, true);
  addEventListener('pointerdown', ({ target }) => target !== root.host && close(), true);
  addEventListener('blur', close);

  listen((message) => {
    if (!('menu' in message)) return;
    frame.replaceChildren(button, drawList(message.menu));
    collapse(frame);
    root.append(frame);
  });
}

/** Takes the keys of the application's own entries. Those of the standard entries do their work without the menu. */
export function catchAccelerators({ post, listen }: Line) {
  let accelerators: Accelerators = {};

  listen((message) => {
    if ('accelerators' in message) accelerators = message.accelerators;
  });

  function findEntry(event: KeyboardEvent) {
    const { ctrlKey, metaKey, altKey, shiftKey, key = '', code } = event;
    if (event.getModifierState?.('AltGraph')) return undefined;
    // Option on a Mac and layouts of other scripts give another character; then the place on the keyboard counts.
    const name = /^[ -~]$/.test(key) ? key : code?.replace('Key', '');
    const parts = [ctrlKey && 'ctrl', metaKey && 'meta', altKey && 'alt', shiftKey && 'shift', name?.toLowerCase()];
    return accelerators[parts.filter(Boolean).join('+')];
  }

  function chooseEntry(event: KeyboardEvent) {
    const id = findEntry(event);
    if (typeof id !== 'number') return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) post({ channel: 'menu', payload: id });
  }

  /** Runs after the page: its text editor has some of these keys too, and ignores a press that is prevented already. */
  function keepFromBrowser(event: KeyboardEvent) {
    if (findEntry(event) === null) event.preventDefault();
  }
  addEventListener('keydown', chooseEntry, true);
  addEventListener('keydown', keepFromBrowser);
}

/** The browser's menu has the spelling suggestions and the text entries. Away from text it would offer a browser's. */
export function limitContextMenu() {
  function handleContextMenu(event: MouseEvent) {
    const { target } = event;
    const isField = target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));
    if (!isField && !getSelection()?.toString()) event.preventDefault();
  }
  addEventListener('contextmenu', handleContextMenu, true);
}
