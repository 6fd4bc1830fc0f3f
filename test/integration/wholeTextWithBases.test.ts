import { beforeAll, expect, it } from 'vitest';
import { saveDocumentText } from '#client/element/document/documentActions.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { playRounds } from '../support/playRounds.ts';
import { createScene, loadWindows, openBoards } from '../support/twoWindows.ts';

beforeAll(loadWindows);

it.each([false, true])(
  'keeps both texts of two who write in one document at once, differences sent: %s',
  async (isOn) => {
    await playRounds(1, async ({ service }) => {
      const scene = createScene(service, { type: 'DOCUMENT', from: 'shared' });
      const stored = service.stores.elements.get(scene.id);
      const content = { title: 'Plan', textContent: toText('one\ntwo\nthree') };
      service.stores.elements.save({ ...stored, content } as never);
      const { ada, bea, settle, close } = await openBoards(service, scene);
      for (const [window, _id] of [
        [ada, 'ada'],
        [bea, 'bea'],
      ] as const) {
        window.perform(setCurrentUser({ _id, clientId: `${_id}XYZ`, flags: { documentDiffSyncing: isOn } } as never));
      }
      await settle();

      ada.perform(saveDocumentText(scene.id, toText('one by Ada, a long thought\ntwo\nthree')) as never);
      bea.perform(saveDocumentText(scene.id, toText('one\ntwo\nthree by Bea')) as never);
      await settle();

      const text = getEditorJsonText(service.stores.elements.get(scene.id)?.content?.textContent);
      close();
      expect(text).toBe('one by Ada, a long thought\ntwo\nthree by Bea');
    });
  },
);
