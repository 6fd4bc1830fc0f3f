import { type ReactNode, useEffect, useState } from 'react';
import type { TemplateCatalogue } from '#common/api/templatesApi.ts';
import { sendAmplitudeEvent } from '../../analytics/analyticsGateway.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { classNames } from '../../utils/classNames.ts';
import { EMPTY_BOARD_TEMPLATE, matchTemplate, sortMatchedTemplates } from './boardTemplatePickerUtil.ts';
import { TemplateButton, type TemplateSelection } from './TemplateButton.tsx';

type Navigation = 'default' | 'categories' | `category:${string}`;
type ViewProps = TemplateSelection & { catalogue: TemplateCatalogue; setNavigation: (to: Navigation) => void };

type CategoryButtonProps = { className?: string; children: ReactNode; onClick: () => void };

const CategoryButton = ({ className, children, onClick }: CategoryButtonProps) => (
  <Button className={classNames('TemplatePickerListingButton CategoryButton', className)} onClick={onClick}>
    <span className="label">{children}</span>
    <Icon name="chevron-right" />
  </Button>
);

const BackButton = ({ children, onClick }: { children: ReactNode; onClick: () => void }) => (
  <Button className="TemplatePickerListingButton back" onClick={onClick}>
    <span className="label">{children}</span>
    <Icon name="chevron-left" />
  </Button>
);

function BoardTemplatePickerDefault({ catalogue, setNavigation, ...selection }: ViewProps) {
  return (
    <>
      <TemplateButton {...selection} templateEntry={EMPTY_BOARD_TEMPLATE} />
      {catalogue.defaultTemplateListing.map((entry, index) => (
        <TemplateButton key={entry.id} {...selection} templateEntry={entry} isTopPick={index === 0} />
      ))}
      {catalogue.templateCollections.length > 0 && (
        <CategoryButton className="picker-more-button" onClick={() => setNavigation('categories')}>
          More templates...
        </CategoryButton>
      )}
    </>
  );
}

const BoardTemplatePickerCategories = ({ catalogue, setNavigation }: ViewProps) => (
  <>
    <BackButton onClick={() => setNavigation('default')}>Back</BackButton>
    {catalogue.templateCollections.map(({ id, title }) => (
      <CategoryButton key={id} onClick={() => setNavigation(`category:${id}`)}>
        {title}
      </CategoryButton>
    ))}
  </>
);

function BoardTemplatePickerCategory({
  navigation,
  catalogue,
  setNavigation,
  ...selection
}: ViewProps & { navigation: Navigation }) {
  const category = catalogue.templateCollections.find(({ id }) => navigation === `category:${id}`);
  const title = category?.title;

  useEffect(
    () => sendAmplitudeEvent({ eventType: 'Viewed template picker category', eventProperties: { category: title } }),
    [title],
  );

  return (
    <>
      <BackButton onClick={() => setNavigation('categories')}>{title}</BackButton>
      {category?.templates.map((entry) => (
        <TemplateButton key={entry.id} {...selection} templateEntry={entry} />
      ))}
    </>
  );
}

function MatchedTemplates({ query, catalogue, ...selection }: Omit<ViewProps, 'setNavigation'> & { query: string }) {
  const matches = catalogue.templates
    .filter(matchTemplate(query))
    .sort(sortMatchedTemplates(query, catalogue.defaultTemplateListing));
  if (matches.length === 0) return <p>No templates found</p>;
  return matches.map((entry) => <TemplateButton key={entry.id} {...selection} templateEntry={entry} />);
}

const BODY_CLASSES: Partial<Record<string, string>> = {
  default: 'PickerBodyDefault',
  category: 'PickerBodyCategory scrollable',
};

export function BoardTemplatePickerBody(props: Omit<ViewProps, 'setNavigation'>) {
  const [navigation, setNavigation] = useState<Navigation>('default');
  const [typed, setTyped] = useState('');
  const query = typed.trim();
  const viewProps = { ...props, setNavigation };

  function renderView() {
    if (query) return <MatchedTemplates {...props} query={query} />;
    if (navigation === 'default') return <BoardTemplatePickerDefault {...viewProps} />;
    if (navigation === 'categories') return <BoardTemplatePickerCategories {...viewProps} />;
    return <BoardTemplatePickerCategory {...viewProps} navigation={navigation} />;
  }

  return (
    <>
      <FormInput
        name="template-search"
        aria-label="Search templates"
        placeholder="Search templates"
        autoComplete="off"
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <div className={classNames('picker-body', !query && BODY_CLASSES[navigation.split(':')[0]])}>{renderView()}</div>
    </>
  );
}
