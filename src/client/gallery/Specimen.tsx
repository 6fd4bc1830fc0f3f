import type { ReactNode } from 'react';
import { classNames } from '../utils/classNames.ts';

type SpecimenProps = {
  label: string;
  /** Puts the children below each other instead of side by side. */
  stacked?: boolean;
  wide?: boolean;
  children: ReactNode;
};

/** One captioned sheet of paper in a section of the gallery. */
export const Specimen = ({ label, stacked, wide, children }: SpecimenProps) => (
  <figure className={classNames('Specimen', { stacked, wide })}>
    <figcaption>{label}</figcaption>
    <div className="specimen-content">{children}</div>
  </figure>
);
