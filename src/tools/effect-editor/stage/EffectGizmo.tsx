/*
 * Connects three's TransformControls to the selected layer. The controls act on an empty group
 * that carries the layer's pose, not on the drawn layer. Between drags the frame callback copies
 * the pose to the group; during a drag the controls move the group, and readGizmo turns its
 * transform into pose values for edit. One effect creates the controls and their listeners, and
 * another adapts them to the tool and state.
 */
import { useFrame, useThree } from '@react-three/fiber';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { type Group, MathUtils } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { applyLayerRotation } from '#board-kit/effects/facing.ts';
import { evaluateLayerPose } from '#board-kit/effects/layerPose.ts';
import type { EffectStageProps } from './EffectStage.tsx';
import { leastScale, readGizmo } from './gizmoEdit.ts';
import { gizmoSnaps } from './layerTools.ts';

interface EffectGizmoProps extends EffectStageProps {
  /** When the last drag ended, as `performance.now()`. */
  dragEnd: RefObject<number>;
}

const gizmoSize = 0.78;

/** Handles that move, rotate and scale the selected layer. */
export function EffectGizmo(props: EffectGizmoProps) {
  const { clip, track, playing, tool, hiddenLayers, dragEnd } = props;
  const { camera, gl, scene, controls, invalidate } = useThree();
  const target = useRef<Group>(null);
  const [gizmo, setGizmo] = useState<TransformControls | null>(null);
  const latest = useRef(props);
  // The listeners are attached once and read the props through this ref, so they see the present
  // tool, time and layer without the controls being rebuilt on each render, which would break off
  // a drag.
  latest.current = props;
  const isFlat = clip.space === '2d';
  const isHidden = hiddenLayers.includes(track);

  useEffect(() => {
    const orbit = controls instanceof OrbitControls ? controls : null;
    const created = new TransformControls(camera, gl.domElement);
    created.size = gizmoSize;
    // Without the free-rotation and screen-facing handles, a rotation is made around one axis at a
    // time.
    created.showXYZE = false;
    created.showE = false;
    created.translationSnap = gizmoSnaps.translate;
    created.rotationSnap = MathUtils.degToRad(gizmoSnaps.rotate);
    created.scaleSnap = gizmoSnaps.scale;
    // Orbiting is switched off during a drag, or the same pointer movement would turn the camera
    // too. The end time lets the stage ignore the click that follows a drag over another layer.
    const onDrag = ({ value }: { value: unknown }) => {
      if (orbit) orbit.enabled = !value;
      if (value) latest.current.beginEditGesture();
      else dragEnd.current = performance.now();
    };
    const onEdit = () => {
      const { clip, track, tool, time, previewPose, edit } = latest.current;
      const layer = clip.layers[track];
      if (!layer || !target.current) return;
      // The pose before this step includes pending edits, so values without a key are not lost
      // when the gizmo's transform is read.
      const previous = previewPose ?? evaluateLayerPose(layer, time());
      edit(readGizmo(tool, target.current, layer, previous, clip.space === '2d', camera));
    };
    const onChange = () => invalidate();
    created.addEventListener('dragging-changed', onDrag);
    created.addEventListener('objectChange', onEdit);
    created.addEventListener('change', onChange);
    const handles = created.getHelper();
    scene.add(handles);
    setGizmo(created);
    return () => {
      created.removeEventListener('dragging-changed', onDrag);
      created.removeEventListener('objectChange', onEdit);
      created.removeEventListener('change', onChange);
      // Cleanup may come in the middle of a drag, when orbiting is still off.
      if (orbit) orbit.enabled = true;
      created.detach();
      scene.remove(handles);
      created.dispose();
      setGizmo(null);
    };
  }, [camera, gl, scene, controls, invalidate, dragEnd]);

  // Applies the tool and visibility to the controls, and runs again when they have been recreated.
  useEffect(() => {
    if (!gizmo) return;
    // A flat layer turns around Z alone, so its X and Y rings are hidden. Z appears for rotation
    // and for moving in 3d; scaling has just X and Y.
    const turnsFlat = isFlat && tool === 'rotate';
    gizmo.setMode(tool);
    gizmo.setSpace(tool === 'translate' ? 'world' : 'local');
    gizmo.showX = !turnsFlat;
    gizmo.showY = !turnsFlat;
    gizmo.showZ = tool === 'rotate' || (tool === 'translate' && !isFlat);
    if (playing || isHidden || !target.current) gizmo.detach();
    else gizmo.attach(target.current);
    invalidate();
  }, [gizmo, tool, playing, isFlat, isHidden, invalidate]);

  useFrame(() => {
    const layer = clip.layers[track];
    // During a drag the group belongs to the controls; writing the stored pose here would pull it
    // back under the pointer.
    if (!target.current || !layer || playing || isHidden || gizmo?.dragging) return;
    const pose = props.previewPose ?? evaluateLayerPose(layer, props.time());
    target.current.position.set(pose.x, pose.y, isFlat ? 0 : pose.z);
    applyLayerRotation(target.current, pose, isFlat, layer.facingAxes, camera);
    // Scale is held at leastScale or more, so a layer scaled to 0 still leaves the group a usable
    // transform. Z stays 1 because the pose has no depth scale.
    target.current.scale.set(Math.max(leastScale, pose.scaleX), Math.max(leastScale, pose.scaleY), 1);
  });
  return <group ref={target} />;
}
