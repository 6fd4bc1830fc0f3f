import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';

/** The only module of the page that starts React, so that `scripts/bundleGroupsPlugin.ts` can keep the two together. */
export const renderView = (container: HTMLElement, view: ReactNode) => createRoot(container).render(view);
