/*
 * Reads the workspace section from a value and tells whether that section is the canvas.
 */
import { prop } from '#common/utils/immutableHelper.ts';
import { WORKSPACE_SECTIONS, type WorkspaceSection } from './workspaceConstants.ts';

export const getWorkspaceSection = prop<WorkspaceSection>('workspaceSection');

export const isWorkspaceSectionCanvas = (value: object | null | undefined) =>
  getWorkspaceSection(value) === WORKSPACE_SECTIONS.CANVAS;
