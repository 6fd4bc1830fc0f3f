import { expect } from 'vitest';
import type { TemplateCatalogue } from '#common/api/templatesApi.ts';
import { it } from '#server/testing/sharedBoard.ts';
import { getPermission } from '../permissions/rights.ts';

it('stores each template once, with an emptier twin, for everybody who is signed in to read', async ({ scene }) => {
  const { elements } = scene.stores;
  const getTemplates = async () => (await scene.request<TemplateCatalogue>('cms/templates')).body.templates;
  const count = (boardId: unknown) => elements.getRowsOnBoard(String(boardId)).length;
  const countsAtFirst = (await getTemplates()).map(({ templateBoardId }) => count(templateBoardId));
  const boardIds = (await getTemplates()).map(({ templateBoardId }) => templateBoardId);

  expect(boardIds).not.toEqual([]);
  expect(boardIds.map(count)).toEqual(countsAtFirst);
  for (const id of boardIds) {
    expect([getPermission(elements, { userId: scene.eve.userId }, id), getPermission(elements, {}, id)]).toEqual([
      1, 0,
    ]);
    expect(count(elements.get(id)?.content?.templateLink)).toBeLessThan(count(id));
  }
});
