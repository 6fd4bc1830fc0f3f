/*
 * Lays out a settings page as a title followed by its content, which may be divided into labelled
 * groups. The title goes where the context says: a provided setter receives it as text, and
 * without one it is rendered as an `h1`.
 */
import type { ReactNode } from 'react';
import { createContext, useContext, useLayoutEffect } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import './SettingsPage.scss';

/** Provided by the sheet of the mobile layout, in whose header a page's title stands. */
export const SetSheetHeadingContext = createContext<((text: string) => void) | undefined>(undefined);

function SettingsPageTitle({ text }: { text: string }) {
  const setSheetHeading = useContext(SetSheetHeadingContext);
  // A layout effect runs before the browser paints, so the sheet doesn't flash the previous page's
  // title. There is no cleanup: a heading stays until another is set.
  useLayoutEffect(() => setSheetHeading?.(text), [setSheetHeading, text]);
  return setSheetHeading ? null : <h1>{text}</h1>;
}

type SettingsPageProps = { title: string; className?: string; children: ReactNode };

export const SettingsPage = ({ title, className, children }: SettingsPageProps) => (
  <div className={classNames('SettingsPage AccountModalSection', className)}>
    <SettingsPageTitle text={title} />
    {children}
  </div>
);

type SettingsGroupProps = { label: string; headingClassName?: string; hint?: ReactNode; children: ReactNode };

export const SettingsGroup = ({ label, headingClassName, hint, children }: SettingsGroupProps) => (
  <section className="SettingsGroup settings-section" aria-label={label}>
    <header className="heading-section">
      <h2 className={headingClassName}>{label}</h2>
      {hint}
    </header>
    {children}
  </section>
);
