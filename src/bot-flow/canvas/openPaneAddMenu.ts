import { flowEditorStore } from '../store/flowEditorStore.ts';

/** Opens the menu for a node that follows no other, at a point of the screen. */
export const openPaneAddMenu = (x: number, y: number) =>
  flowEditorStore.getState().openAddMenu({ sourceId: null, sourceHandle: 'out', x, y, triggersOnly: true });
