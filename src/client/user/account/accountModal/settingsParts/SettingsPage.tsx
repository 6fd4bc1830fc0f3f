import type { ReactNode } from 'react';
import { classNames } from '../../../../utils/classNames.ts';
import './SettingsPage.scss';

type SettingsPageProps = { title: string; className?: string; children: ReactNode };

export const SettingsPage = ({ title, className, children }: SettingsPageProps) => (
  <div className={classNames('SettingsPage', className)}>
    <h1>{title}</h1>
    {children}
  </div>
);

type SettingsGroupProps = { label: string; hint?: ReactNode; children: ReactNode };

export const SettingsGroup = ({ label, hint, children }: SettingsGroupProps) => (
  <section className="SettingsGroup" aria-label={label}>
    <header>
      <h2>{label}</h2>
      {hint}
    </header>
    {children}
  </section>
);
