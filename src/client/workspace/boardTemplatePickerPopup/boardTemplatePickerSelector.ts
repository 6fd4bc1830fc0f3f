import { type BoardTemplate, TEMPLATE_TYPES, type TemplateCatalogue } from '#common/api/templatesApi.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { getCmsData } from '../../cms/cmsSelector.ts';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getBoardSummariesArraySelector } from '../../element/board/summary/boardSummariesSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';

const LISTED_CUSTOM_TEMPLATES = 3;

const getUsableTemplates = createShallowSelector(
  getBoardSummariesArraySelector,
  getCurrentBoardIdFromState,
  getElements,
  (boards, currentId, elements) =>
    boards.filter(({ id, isTemplate }) => isTemplate && id !== currentId && !isElementInTrash(elements, id)),
);

const getCustomTemplates = createShallowSelector(getUsableTemplates, (boards) => {
  const templates = boards.map(
    ({ id, title }): BoardTemplate => ({
      id,
      title: title || 'Untitled',
      type: TEMPLATE_TYPES.CUSTOM,
      templateBoardId: id,
    }),
  );
  return templates.sort((a, b) => a.title.localeCompare(b.title));
});

/** The service's catalogue, with the user's own templates ahead of it. */
export const getTemplateCatalogue = createShallowSelector(
  getCmsData(CmsEntityId.TEMPLATES),
  getCustomTemplates,
  (fetched, custom): TemplateCatalogue => {
    const builtIn = toPlainValue(fetched) as TemplateCatalogue | undefined;
    const ownCollection = custom.length > 0 ? [{ id: 'custom', title: 'Your templates', templates: custom }] : [];
    return {
      templates: [...custom, ...(builtIn?.templates ?? [])],
      defaultTemplateListing: [...custom.slice(0, LISTED_CUSTOM_TEMPLATES), ...(builtIn?.defaultTemplateListing ?? [])],
      templateCollections: [...ownCollection, ...(builtIn?.templateCollections ?? [])],
    };
  },
);
