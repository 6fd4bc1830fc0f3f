/** The place of the menu and the dialogs: outside the page's own tree, but within reach of its theme. */
export function createOverlay(styles: string) {
  const host = document.createElement('desktop-overlay');
  const root = host.attachShadow({ mode: 'open' });
  root.append(Object.assign(document.createElement('style'), { textContent: styles }));
  for (const type of ['pointerdown', 'mousedown', 'mouseup', 'click', 'dblclick']) {
    host.addEventListener(type, (event) => event.stopPropagation());
  }
  // The page would close a popup as soon as the press begins, and with it the field that "Paste" is meant for.
  function keepField(event: PointerEvent) {
    const isTyping = document.activeElement?.matches('input, textarea, [contenteditable=true]');
    if (event.target === host && isTyping) event.stopImmediatePropagation();
  }
  addEventListener('pointerdown', keepField, true);
  addEventListener('DOMContentLoaded', () => {
    document.body.append(host);
    // The page's header leaves this much room for the menu's button.
    document.documentElement.style.setProperty('--desktop-menu-width', '4rem');
  });
  return root;
}
