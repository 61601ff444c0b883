/*
 * Shows the snap step of the active tool and the pose values that this tool changes. The tool
 * selects the axes, the unit and the step, and a flat effect leaves out the axes it doesn't use.
 */
import type { EffectPose } from '#board-kit/effects/effectDocument.ts';
import { gizmoSnaps, type LayerTool, layerTools } from './layerTools.ts';

interface GizmoReadoutProps {
  pose: EffectPose;
  tool: LayerTool;
  flat: boolean;
}

/**
 * Moves have no unit sign, so an x of 1.5 reads "X 1.50", while a rotation of 45 reads "Z 45.00°".
 */
const units: Record<LayerTool, string> = { translate: '', rotate: '°', scale: '×' };

function axisValues({ pose, tool, flat }: GizmoReadoutProps): [axis: string, value: number][] {
  if (tool === 'scale') {
    return [
      ['X', pose.scaleX],
      ['Y', pose.scaleY],
    ];
  }
  if (tool === 'rotate') {
    // Flat layers turn in their own plane, which is the Z rotation, stored simply as rotation.
    if (flat) return [['Z', pose.rotation]];
    return [
      ['X', pose.rotationX],
      ['Y', pose.rotationY],
      ['Z', pose.rotation],
    ];
  }
  const plane: [string, number][] = [
    ['X', pose.x],
    ['Y', pose.y],
  ];
  // X and Y are common to both spaces; depth is added for 3d.
  return flat ? plane : [...plane, ['Z', pose.z]];
}

/** Values that the gizmo's tool changes. */
export function GizmoReadout(props: GizmoReadoutProps) {
  const { tool } = props;
  const label = layerTools.find((row) => row.tool === tool)?.label;
  return (
    <output className="gizmo-readout" aria-label={`مقدار ${label}`}>
      <span>{`گام ${gizmoSnaps[tool]}${units[tool]}`}</span>
      <span dir="ltr" className="gizmo-values">
        {axisValues(props).map(([axis, value]) => (
          <span key={axis} data-axis={axis}>{`${axis} ${value.toFixed(2)}${units[tool]}`}</span>
        ))}
      </span>
    </output>
  );
}
