import type { ComponentType } from 'react';
import { StyledButton } from '../components/buttons/StyledButton.tsx';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { ThemeManager } from '../theme/ThemeManager.tsx';
import { toggleTheme } from '../theme/themeActions.ts';
import { GridSizeManager } from '../utils/grid/GridSizeManager.tsx';
import { setGridSize } from '../utils/grid/gridActions.ts';
import { GRID } from '../utils/grid/gridConstants.ts';
import { getGridSizeName } from '../utils/grid/gridSizeSelector.ts';
import './Gallery.scss';

const toTitle = (exportName: string) => exportName.replace(/\B[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

function toggleDarkBoard() {
  const isDark = document.body.classList.toggle('custom-bg-dark');
  document.body.style.setProperty('--ws-canvas-background', isDark ? 'var(--palette-gunmetal-grey-700)' : null);
}

/** Every export of a `*.gallery.tsx` file is one section, titled by its name. */
export function Gallery({ sections }: { sections: [name: string, Section: ComponentType][] }) {
  const dispatch = useAppDispatch();
  const gridSizeName = useAppSelector(getGridSizeName);

  return (
    <div className="Gallery">
      <ThemeManager />
      <GridSizeManager />
      <header className="gallery-header">
        <h1>Components</h1>
        <StyledButton onClickFn={() => dispatch(toggleTheme())}>Switch theme</StyledButton>
        <StyledButton onClickFn={toggleDarkBoard}>Dark board</StyledButton>
        {[GRID.SMALL, GRID.MEDIUM, GRID.LARGE].map(({ size, name }) => (
          <StyledButton
            key={name}
            className={name === gridSizeName ? 'primary' : 'secondary'}
            aria-pressed={name === gridSizeName}
            onClickFn={() => dispatch(setGridSize(size, name))}
          >
            {size} px
          </StyledButton>
        ))}
      </header>
      {/* Floating panels mount in a ready workspace. */}
      <main className="Workspace workspace-ready">
        {sections.map(([name, Section]) => (
          <section key={name} id={name} className="gallery-section">
            <h2>{toTitle(name)}</h2>
            <div className="gallery-specimens">
              <Section />
            </div>
          </section>
        ))}
      </main>
    </div>
  );
}
