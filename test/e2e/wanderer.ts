import type { Page } from '@playwright/test';
import { noop } from 'es-toolkit';
import type { Roll } from '#common/testing/dice.ts';
import { expect } from './fixtures.ts';
import { clickAway, getEditor, getNotes } from './noteJourney.ts';
import { getOverlay, RECONNECTION } from './offlineFixtures.ts';

type WandererOptions = { name: string; roll: Roll; boardIds: readonly string[] };

/** One of several windows on more boards than a window holds. Writes, carries things about and throws them away. */
export class Wanderer {
  /** The sentences written here, and whether an undo has been pressed since, which may have taken them back. */
  readonly sentences = new Map<string, { isUndoable: boolean }>();
  /** What it did, for whoever looks for the cause of a failure. */
  readonly journal: string[] = [];
  readonly #page: Page;
  readonly #options: WandererOptions;

  constructor(page: Page, options: WandererOptions) {
    this.#page = page;
    this.#options = options;
  }

  /** As the browser's own buttons do, so that the window keeps what it knows. */
  async visit(boardId = this.#choose(this.#options.boardIds.slice(0, 4))) {
    await this.#page.evaluate((path) => {
      history.pushState({}, '', path);
      dispatchEvent(new PopStateEvent('popstate', { state: {} }));
    }, `/${boardId}`);
    // Somebody may have thrown it away.
    await getNotes(this.#page).first().waitFor({ timeout: 3000 }).catch(noop);
  }

  /** Visits so many boards that the first have left the window's store. */
  async tour() {
    for (const boardId of this.#options.boardIds.slice(4)) await this.visit(boardId);
    await this.visit();
  }

  async act() {
    await expect(getOverlay(this.#page)).toHaveCount(0, RECONNECTION);
    const deed = this.#choose([
      'visit',
      'write',
      'write',
      'create',
      'create',
      'carry',
      'duplicate',
      'trash',
      'undo',
      'undo',
      'redo',
    ] as const);
    this.journal.push(`${new Date().toISOString().slice(14, 23)} ${deed} on ${new URL(this.#page.url()).pathname}`);
    await this[deed]();
    await this.#leave();
  }

  async create() {
    const [x, y] = [500 + this.#options.roll(700), 120 + this.#options.roll(600)];
    await this.#page.mouse.dblclick(x, y);
    await this.#say();
  }

  async write() {
    if (!(await this.#takeNote())) return;
    await this.#page.keyboard.press('Enter');
    await this.#say();
  }

  async carry() {
    if (!(await this.#takeNote())) return;
    await this.#page.keyboard.press('ControlOrMeta+x');
    await this.visit();
    await this.#page.keyboard.press('ControlOrMeta+v');
  }

  async duplicate() {
    if (await this.#takeNote()) await this.#page.keyboard.press('ControlOrMeta+d');
  }

  async trash() {
    if (await this.#takeNote()) await this.#page.keyboard.press('Delete');
  }

  async undo() {
    for (const fate of this.sentences.values()) fate.isUndoable = true;
    await this.#page.keyboard.press('ControlOrMeta+z');
  }

  async redo() {
    await this.#page.keyboard.press('ControlOrMeta+Shift+z');
  }

  #choose<Item>(items: readonly Item[]): Item {
    return items[this.#options.roll(items.length)];
  }

  /** Types a sentence into the open editor. What that has not taken, nobody has written. */
  async #say() {
    const editor = getEditor(this.#page);
    const isOpen = await editor.waitFor({ timeout: 2000 }).then(
      () => true,
      () => false,
    );
    if (!isOpen) return;
    const sentence = `${this.#options.name} says ${this.sentences.size}.`;
    await this.#page.keyboard.press('ControlOrMeta+End');
    await this.#page.keyboard.insertText(` ${sentence}`);
    const text = await editor.textContent({ timeout: 1000 }).catch(noop);
    if (text?.includes(sentence)) this.sentences.set(sentence, { isUndoable: false });
  }

  /** Selects one that nobody else has in hand. */
  async #takeNote() {
    await this.#leave();
    const count = await getNotes(this.#page).count();
    if (count === 0) return false;
    const note = getNotes(this.#page).nth(this.#options.roll(count));
    await note.click({ position: { x: 8, y: 8 }, timeout: 2000 }).catch(noop);
    return (await this.#page.locator('.Card.selected').count()) === 1;
  }

  async #leave() {
    await this.#page.keyboard.press('Escape');
    await clickAway(this.#page);
  }
}
