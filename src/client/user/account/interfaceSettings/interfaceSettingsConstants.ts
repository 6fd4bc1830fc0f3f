export const DND_3D_EFFECTS_SET = 'DND_3D_EFFECTS_SET';

export const DND_3D_EFFECTS_LOCAL_STORAGE_KEY = 'quorvine.dnd.3d';
