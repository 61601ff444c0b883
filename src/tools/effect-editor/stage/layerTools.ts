/**
 * Names the three gizmo modes and gives each its label, shortcut letter and snap step.
 */
export type LayerTool = 'translate' | 'rotate' | 'scale';

/**
 * Each `key` is an upper-case Latin letter, because the key handler compares it with an
 * upper-cased one.
 */
export const layerTools: readonly { tool: LayerTool; label: string; key: string }[] = [
  { tool: 'translate', label: 'جابه‌جایی', key: 'G' },
  { tool: 'rotate', label: 'چرخش', key: 'R' },
  { tool: 'scale', label: 'مقیاس', key: 'S' },
];

/** Steps of the gizmo; degrees for rotations. */
export const gizmoSnaps: Record<LayerTool, number> = { translate: 0.05, rotate: 5, scale: 0.05 };
