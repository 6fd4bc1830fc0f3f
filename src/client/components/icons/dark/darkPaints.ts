/*
 * Maps light colours to dark ones for `repainted`, which compares the strings exactly: "#FFF" does
 * not match "#ffffff".
 */
import type { Repaint } from '../drawing.ts';
import { TILE_SHADOW } from '../light/large/elementIcons.ts';

// These paints are what the dark sets of all sizes have in common.

export const MEDIA_CARD: Repaint = { '#FFF': '#3D3D3D', [TILE_SHADOW]: '#00000026' };
export const PAPER: Repaint = { ...MEDIA_CARD, ink: '#E6E6E6', '#F3F3F4': '#333', '#D1D3D6': '#4D4D4D' };
export const TABLE: Repaint = { ...PAPER, ink: '#FFF' };
/**
 * Names no ink, so a drawing keeps its light one.
 */
export const COMMENT: Repaint = { '#F4F7FE': '#323B4A', [TILE_SHADOW]: 'transparent' };
export const BIN: Repaint = { ink: '#E6E6E6', '#BBBEC3': '#4D4D4D', '#FEFEFE': '#4D4D4D', '#FFF': '#4D4D4D' };
export const TOOL: Repaint = {
  ink: '#F2F2F2',
  '#1B2536': '#FFF',
  '#DBDCDE': '#000',
  '#EBEDEE': '#000',
  '#E3E4E6': '#000',
};
export const SOFT_TOOL: Repaint = { ...TOOL, ink: '#E6E6E6' };
