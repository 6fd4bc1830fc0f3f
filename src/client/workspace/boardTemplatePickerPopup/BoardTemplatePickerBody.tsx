import { type ReactNode, useState } from 'react';
import { type BoardTemplateEntry, TEMPLATE_TYPES, type TemplateCatalogue } from '#common/api/templatesApi.ts';
import { sendAmplitudeEvent } from '../../analytics/analyticsGateway.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { classNames } from '../../utils/classNames.ts';
import { searchTemplates } from './boardTemplatePickerUtil.ts';

/** Null stands for the empty board. */
type Selection = { selectedTemplateId: string | null; selectTemplate: (id: string | null) => void };

type Navigation = 'default' | 'categories' | `category:${string}`;

function TemplateButton({
  id,
  tag,
  children,
  ...selection
}: Selection & { id: string | null; tag?: string; children: ReactNode }) {
  const selected = selection.selectedTemplateId === id;
  return (
    <Button
      className={classNames('TemplatePickerListingButton TemplateButton', { selected })}
      aria-pressed={selected}
      onClick={() => selection.selectTemplate(id)}
    >
      <span className="label">{children}</span>
      {tag && <span className="tag">{tag}</span>}
    </Button>
  );
}

function TemplateList({
  entries,
  hasTopPick,
  ...selection
}: Selection & { entries: BoardTemplateEntry[]; hasTopPick?: boolean }) {
  return entries.map(({ id, type, title, displayName }, index) => {
    const topPick = hasTopPick && index === 0 ? 'Top pick' : undefined;
    return (
      <TemplateButton key={id} {...selection} id={id} tag={type === TEMPLATE_TYPES.CUSTOM ? 'Custom' : topPick}>
        {displayName ?? title}
      </TemplateButton>
    );
  });
}

export function BoardTemplatePickerBody({ catalogue, ...selection }: Selection & { catalogue: TemplateCatalogue }) {
  const { templates, defaultTemplateListing, templateCollections } = catalogue;
  const [navigation, setNavigation] = useState<Navigation>('default');
  const [query, setQuery] = useState('');

  function navigate(to: Navigation, label: string) {
    setNavigation(to);
    if (!to.startsWith('category:')) return;
    sendAmplitudeEvent({ eventType: 'Viewed template picker category', eventProperties: { category: label } });
  }

  const renderLink = (to: Navigation, label: string, isBack = false) => (
    <Button
      key={to}
      className={classNames('TemplatePickerListingButton', { back: isBack })}
      onClick={() => navigate(to, label)}
    >
      <span className="label">{label}</span>
      <Icon name={isBack ? 'chevron-left' : 'chevron-right'} />
    </Button>
  );

  function renderListing() {
    if (query.trim()) {
      const matches = searchTemplates(templates, query.trim(), defaultTemplateListing);
      return matches.length > 0 ? <TemplateList {...selection} entries={matches} /> : <p>No templates found</p>;
    }
    if (navigation === 'categories')
      return [
        renderLink('default', 'Back', true),
        ...templateCollections.map(({ id, title }) => renderLink(`category:${id}`, title)),
      ];

    const category = templateCollections.find(({ id }) => navigation === `category:${id}`);
    return category ? (
      <>
        {renderLink('categories', category.title, true)}
        <TemplateList {...selection} entries={category.templates} />
      </>
    ) : (
      <>
        <TemplateButton {...selection} id={null}>
          Empty board
        </TemplateButton>
        <TemplateList {...selection} entries={defaultTemplateListing} hasTopPick />
        {templateCollections.length > 0 && renderLink('categories', 'More templates...')}
      </>
    );
  }

  return (
    <>
      <FormInput
        name="template-search"
        aria-label="Search templates"
        placeholder="Search templates"
        autoComplete="off"
        value={query}
        onChange={({ target }) => setQuery(target.value)}
      />
      <div className="picker-body">{renderListing()}</div>
    </>
  );
}
