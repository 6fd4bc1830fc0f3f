/*
 * Demonstrates a list that is walked by keyboard while the browser's focus stays in a read-only
 * input. Keys pressed there move a shared index or pick the user at it, and each row compares its
 * own index with the shared one to highlight itself and scroll into view.
 */
import { useRef, useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { SAMPLE_USERS } from '../../gallery/samples.ts';
import { FormInput } from '../form/fields/FormInput.tsx';
import { useListFocusManager } from './useListFocusManager.ts';
import { useListKeyboardManager } from './useListKeyboardMananger.ts';
import { useScrollOnListItemFocus } from './useScrollOnListItemFocus.ts';

function Row({ name, ...place }: { name: string; index: number; focusedIndex: number }) {
  // The hook scrolls the row's direct parent, so rows must sit straight inside the overflowing
  // div.
  const [isFocused, ref] = useScrollOnListItemFocus(place);
  const background = isFocused ? 'var(--ui-context-menu-item-hover-background)' : undefined;
  return (
    <div ref={ref} style={{ padding: '0.8rem', background }}>
      {name}
    </div>
  );
}

export function KeyboardList() {
  const inputRef = useRef<HTMLInputElement>(null);
  const [picked, setPicked] = useState('');
  const { focusedIndex, moveListFocusUp, moveListFocusDown } = useListFocusManager({
    listSize: SAMPLE_USERS.length,
    initialFocusIndex: 0,
    loop: true,
  });
  // The select callback is new in each render and so reads the current index.
  useListKeyboardManager(
    moveListFocusUp,
    moveListFocusDown,
    () => setPicked(SAMPLE_USERS[focusedIndex]?.email ?? ''),
    inputRef,
  );

  // Tab moves the highlight here, so Escape blurs the input to let keyboard users leave.
  return (
    <Specimen label="Arrows and Tab move, Enter picks, Escape leaves" stacked>
      <FormInput
        ref={inputRef}
        name="picked"
        aria-label="Picked"
        value={picked}
        readOnly
        onKeyDown={(event) => event.key === 'Escape' && event.currentTarget.blur()}
      />
      <div style={{ height: '12rem', overflow: 'auto' }}>
        {SAMPLE_USERS.map((user, index) => (
          <Row key={user._id} name={user.name.displayName} index={index} focusedIndex={focusedIndex} />
        ))}
      </div>
    </Specimen>
  );
}
