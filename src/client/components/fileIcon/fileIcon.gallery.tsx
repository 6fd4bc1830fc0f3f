/*
 * Shows each kind of file in each style, one grid per style. `FileIcon` draws nothing where a
 * style lacks the kind, so the mini grid is much shorter than the outlined one.
 */
import { Specimen } from '../../gallery/Specimen.tsx';
import { FileIcon } from './FileIcon.tsx';
import type { FileIconStyle } from './fileIconUtils.ts';
import { type FileIconName, marks } from './icons/marks.ts';

const NAMES = Object.keys(marks) as FileIconName[];

/**
 * Column widths stand in the same proportion as the drawings, which are 32, 56 and 16 wide.
 */
const STYLES: [FileIconStyle, width: string][] = [
  ['outlined', '3.2rem'],
  ['large', '5.6rem'],
  ['mini', '1.6rem'],
];

export const FileIcons = () =>
  STYLES.map(([iconStyle, width]) => (
    <Specimen key={iconStyle} label={`Files, ${iconStyle}`} wide>
      <div
        style={{ display: 'grid', gridTemplateColumns: `repeat(auto-fill, ${width})`, gap: '1.2rem', width: '100%' }}
      >
        {NAMES.map((iconName) => (
          <FileIcon key={iconName} iconName={iconName} iconStyle={iconStyle} />
        ))}
      </div>
    </Specimen>
  ));
