import { kebabCase } from 'es-toolkit';
import type { ReactNode } from 'react';
import { isAccidentalDeletion } from '#common/admin/userContent/adminElementLocationUtils.ts';
import type { AdminElement } from '#common/api/adminApi.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { ICON_SIZES } from '../../components/icons/iconConstants.ts';
import { isIconName } from '../../components/icons/iconSets.ts';
import { TooltipSource } from '../../components/tooltips/TooltipSource.tsx';
import { Link } from '../../routing/Link.tsx';
import { classNames } from '../../utils/classNames.ts';
import { getAdminElementPath } from '../adminPaths.ts';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardElementPopupDetails } from './AdminDashboardElementPopupDetails.tsx';

/** With a reason, the element's page does not ask for one. */
export const AdminElementLink = ({ id, reason }: { id: string; reason?: string }) => (
  <Link className="element-id" title={id} to={getAdminElementPath(id, reason)}>
    {id}
  </Link>
);

export function ElementKind({ element }: { element: AdminElement }) {
  const { elementType, location } = element;
  const iconName = `element-${kebabCase(elementType)}`;
  const section = location?.section.toLowerCase() ?? 'root';
  return (
    <div className="ElementKind AdminDashboardElementDetails">
      <TooltipSource
        className="admin-element-details-popup"
        tooltipText={<AdminDashboardElementPopupDetails element={element} />}
        // The details open over the rows that one has been through. Their links work; the next click closes them.
        position="top"
        delay={300}
        distance={10}
        offset={5}
        hideOnEvent="click"
        enabled
        triggerOnMouseEnter
        keepOnMouseLeave
      >
        <div className={classNames('icon', { 'trash-context': section === 'trash' })}>
          {isIconName(iconName) && <Icon name={iconName} size={ICON_SIZES.SMALL} />}
        </div>
      </TooltipSource>
      {elementType}
      <span className={`location-tag location ${section}`} title={section}>
        {section}
      </span>
      {element.isFileGone && <span className="location-tag deleted">file is gone</span>}
      {isAccidentalDeletion(element) && <span className="location-tag deleted">by accident?</span>}
    </div>
  );
}

type AdminElementTableProps = {
  elements: AdminElement[];
  reason: string;
  /** These columns take the place of "Content" and "Modified". */
  columns?: Record<string, (element: AdminElement) => ReactNode>;
  moreColumns?: Record<string, (element: AdminElement) => ReactNode>;
};

export const Summary = ({ contentSummary }: AdminElement) => (
  <span className="free-text content-summary">{contentSummary}</span>
);

const STANDARD_COLUMNS: AdminElementTableProps['columns'] = {
  Content: Summary,
  Modified: ({ meta }) => <AdminDashboardTimestamp timestamp={meta?.modifiedTime} />,
};

export const AdminElementTable = ({ elements, reason, columns, moreColumns }: AdminElementTableProps) => (
  <AdminTable
    rows={elements}
    getKey={({ _id }) => _id}
    columns={{
      Type: (element) => <ElementKind element={element} />,
      ID: ({ _id }) => <AdminElementLink id={_id} reason={reason} />,
      ...(columns ?? STANDARD_COLUMNS),
      ...moreColumns,
    }}
  />
);
