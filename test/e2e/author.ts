import type { Locator, Page } from '@playwright/test';
import { noop } from 'es-toolkit';
import type { Roll } from '#common/testing/dice.ts';
import { dropFiles } from './dropFiles.ts';
import { expect } from './fixtures.ts';
import { clickAway, getEditor, getNotes } from './noteJourney.ts';
import { RECONNECTION } from './offlineFixtures.ts';

const ENDINGS = ['calls the printer', 'calls the plumber', 'calls the plumber and the printer', 'waters the oak'];

const appears = (locator: Locator) =>
  locator.waitFor({ timeout: 2000 }).then(
    () => true,
    () => false,
  );

/** Answers whether the caret stays at the end. */
function putCaretBetweenSentences(root: Node, choice: number) {
  const text = document.createTreeWalker(root, NodeFilter.SHOW_TEXT).nextNode();
  const starts = [...(text?.textContent ?? '').matchAll(/(?<=\. )/g)].map(({ index }) => index);
  const start = [0, ...starts][choice % (starts.length + 2)];
  if (start !== undefined) getSelection()?.collapse(text, start);
  return start === undefined;
}

type AuthorOptions = {
  name: string;
  roll: Roll;
  /** How many notes lie on the board. */
  noteCount: number;
  /** The left edge of the place for this author's files. */
  filesLeft: number;
};

/** One of several people in the same notes. Knows of all that it has put on the board whether it has taken it back. */
export class Author {
  readonly standing = new Set<string>();
  readonly takenBack = new Set<string>();
  /** What it did and saw, for whoever looks for the cause of a failure. */
  readonly journal: string[] = [];
  readonly #page: Page;
  readonly #options: AuthorOptions;
  #count = 0;
  #fileCount = 0;
  #canRedo = false;

  constructor(page: Page, options: AuthorOptions) {
    this.#page = page;
    this.#options = options;
  }

  /** Begins or ends a note with a sentence, or puts it between two others. */
  async write() {
    const { keyboard } = this.#page;
    const note = await this.#takeNote();
    if (!note) return;
    await keyboard.press('Enter');
    const editor = getEditor(this.#page);
    if (!(await appears(editor))) return;

    const sentence = `${this.#options.name} ${++this.#count} ${this.#choose(ENDINGS)}.`;
    await keyboard.press('ControlOrMeta+End');
    const isAtEnd = await editor
      .evaluate(putCaretBetweenSentences, this.#options.roll(100), { timeout: 1000 })
      .catch(noop);
    // Somebody else has got hold of the note.
    if (isAtEnd === undefined) return;
    this.#canRedo = false;
    await keyboard.insertText(isAtEnd ? ` ${sentence}` : `${sentence} `);
    const isTaken = (await note.textContent())?.includes(sentence);
    await this.#leave();
    if (isTaken) this.#add(sentence);
  }

  async undo() {
    this.#canRedo = await this.#noteTakenBack(() => this.#replay('ControlOrMeta+z'), 1500);
  }

  async redo() {
    const last = [...this.takenBack].at(-1);
    if (!last || !this.#canRedo) return;
    await this.#replay('ControlOrMeta+Shift+z');
    await expect(this.#find(last), `a redo brings back "${last}"`).toHaveCount(1);
    this.takenBack.delete(last);
    this.#add(last);
  }

  async react() {
    const note = await this.#takeNote();
    const picker = this.#page.getByRole('button', { name: 'thumbs up' });
    if (!note) return;
    await this.#page.getByRole('button', { name: 'Reaction', exact: true }).click({ timeout: 2000 }).catch(noop);
    // The picker closes when somebody else moves the note.
    await picker.click({ timeout: 2000 }).catch(noop);
    await this.#leave();
    this.#canRedo = false;
  }

  async upload() {
    const { name: author, filesLeft } = this.#options;
    const name = `${author.toLowerCase()}-${++this.#count}.txt`;
    const place = this.#fileCount++ % 15;
    const [x, y] = [filesLeft + 130 * (place % 3), 95 + 118 * Math.floor(place / 3)];
    await this.#leave();
    await dropFiles(this.#page, [{ name, type: 'text/plain', data: name }], x, y);
    await expect(this.#find(name)).toHaveCount(1, RECONNECTION);
    this.#add(name);
  }

  /** Puts a note into the trash, with whatever the others write there, and takes it out again. */
  async trash() {
    await this.#noteTakenBack(async () => {
      if (!(await this.#takeNote())) return;
      await this.#page.keyboard.press('Delete');
      // No note goes when somebody else has got hold of it.
      const isGone = await expect
        .poll(() => this.#hasAllNotes(), { timeout: 5000 })
        .toBe(false)
        .then(
          () => true,
          () => false,
        );
      if (isGone) await this.#restore();
    }, 200);
    // A redo would put the note into the trash again.
    this.#canRedo = false;
  }

  async #restore() {
    await this.#page.keyboard.press('ControlOrMeta+z');
    await expect.poll(() => this.#hasAllNotes(), RECONNECTION).toBe(true);
  }

  async #hasAllNotes() {
    return (await getNotes(this.#page).count()) === this.#options.noteCount;
  }

  async act() {
    const deed = this.#choose(['write', 'write', 'write', 'undo', 'undo', 'redo', 'react', 'upload', 'trash'] as const);
    await this[deed]();
    const time = new Date().toISOString().slice(14, 23);
    this.journal.push(`${time} ${deed}: ${[...this.standing].join(' | ')}`);
  }

  #choose<Item>(items: readonly Item[]): Item {
    return items[this.#options.roll(items.length)];
  }

  #add(words: string) {
    this.standing.add(words);
    this.#canRedo = false;
  }

  #find(words: string) {
    return this.#page.locator('#canvas-viewport .CanvasElement').filter({ hasText: words });
  }

  /**
   * An undo may take back another step than the last: it passes over what lies in somebody else's trash at that moment.
   * Answers whether something of this author's has gone.
   */
  async #noteTakenBack(undo: () => Promise<void>, timeout: number) {
    const options = { ...RECONNECTION, message: `what ought to stand there\n${this.journal.join('\n')}` };
    await expect.poll(() => this.#listMissing(), options).toEqual([]);
    await undo();
    let gone: string[] = [];
    await expect
      .poll(
        async () => {
          gone = await this.#listMissing();
          return gone.length;
        },
        { timeout },
      )
      .toBeGreaterThan(0)
      .catch(noop);
    for (const words of gone) {
      this.standing.delete(words);
      this.takenBack.add(words);
    }
    return gone.length > 0;
  }

  /**
   * What is missing on the board. Waits for notes that somebody else has put into the trash, and will take out again.
   */
  async #listMissing() {
    let texts: string[] = [];
    await expect(async () => {
      const elements = await this.#page
        .locator('#canvas-viewport .CanvasElement')
        .evaluateAll((nodes) =>
          nodes.map((node) => ({ text: node.textContent, isNote: !!node.querySelector('.Card') })),
        );
      expect(elements.filter(({ isNote }) => isNote)).toHaveLength(this.#options.noteCount);
      texts = elements.map(({ text }) => text);
    }).toPass(RECONNECTION);
    return [...this.standing].filter((words) => !texts.some((text) => text.includes(words)));
  }

  async #replay(keys: string) {
    await this.#leave();
    await this.#page.keyboard.press(keys);
    await this.#page.waitForTimeout(200);
    // Somebody else may have just put a note into the trash, and will take it out again.
    await expect(getNotes(this.#page)).toHaveCount(this.#options.noteCount);
  }

  /** Selects a note that nobody else has in hand. */
  async #takeNote(): Promise<Locator | undefined> {
    await this.#leave();
    const note = getNotes(this.#page).nth(this.#options.roll(await getNotes(this.#page).count()));
    await note.click({ position: { x: 8, y: 8 }, timeout: 2000 }).catch(noop);
    return (await appears(this.#page.locator('.Card.selected'))) ? note : undefined;
  }

  async #leave() {
    await this.#page.keyboard.press('Escape');
    await clickAway(this.#page);
  }
}
