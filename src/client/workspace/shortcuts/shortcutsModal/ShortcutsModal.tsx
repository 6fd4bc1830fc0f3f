import { Modal } from '#client/components/modal/Modal.tsx';
import type { WorkspaceModalProps } from '#client/components/modal/WorkspaceModalManager.tsx';
import { ShortcutKeyGroup } from '#client/components/shortcuts/ShortcutKeyGroup.tsx';
import { isPlatformMac } from '#client/platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { GESTURE_PICTURES } from './gesturePictures.tsx';
import { GESTURE_ROWS, type GestureRow, getShortcutSections, type ShortcutRow } from './shortcutRows.ts';
import './ShortcutsModal.scss';

const ShortcutEntry = ({ name, shortcuts }: ShortcutRow) => (
  <div className="ShortcutEntry">
    <dt className="description">{name}</dt>
    <dd className="shortcut">
      {shortcuts.map((shortcut) => (
        <ShortcutKeyGroup key={shortcut.join()} shortcut={shortcut} />
      ))}
    </dd>
  </div>
);

const ShortcutGestureEntry = ({ name, heldKey, detail, picture }: GestureRow) => (
  <div className="ShortcutEntry">
    <div className="gestureDescription">
      <h3>{name}</h3>
      <p>
        {heldKey && <ShortcutKeyGroup shortcut={[heldKey]} />} {detail}
      </p>
    </div>
    <svg className="gestureImage" viewBox="0 0 72 40" aria-hidden="true">
      {GESTURE_PICTURES[picture]}
    </svg>
  </div>
);

export function ShortcutsModal({ close }: WorkspaceModalProps) {
  const isMac = useAppSelector((state) => isPlatformMac(getPlatformDetailsSelector(state)));

  return (
    <Modal className="ShortcutsModal" close={close} overlay>
      <h1>Keyboard shortcuts</h1>
      <div className="shortcut-sections">
        {getShortcutSections(isMac).map(({ title, rows }) => (
          <section key={title}>
            <h2 className="ShortcutTitleEntry">{title}</h2>
            <dl>
              {rows.map((row) => (
                <ShortcutEntry key={row.name} {...row} />
              ))}
            </dl>
          </section>
        ))}
        <section>
          <h2 className="ShortcutTitleEntry">Gestures</h2>
          {GESTURE_ROWS.map((row) => (
            <ShortcutGestureEntry key={row.name} {...row} />
          ))}
        </section>
      </div>
    </Modal>
  );
}
