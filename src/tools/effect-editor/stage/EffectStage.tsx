import { Canvas, events, type RootState, useThree } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import { MOUSE, TOUCH } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import type { EffectDocument, EffectPose } from '#board-kit/effects/effectDocument.ts';
import { editorStore } from '../document/editor.ts';
import { EffectGizmo } from './EffectGizmo.tsx';
import type { LayerTool } from './layerTools.ts';
import { StageGrid } from './StageGrid.tsx';

export interface EffectStageProps {
  clip: EffectDocument;
  /** Index of the selected layer. */
  track: number;
  playing: boolean;
  tool: LayerTool;
  /** Current time in milliseconds. */
  time: () => number;
  /** Pose of the selected layer with edits that have no key. */
  previewPose: EffectPose | undefined;
  hiddenLayers: readonly number[];
  select: (layer: number) => void;
  beginEditGesture: () => void;
  edit: (values: Partial<EffectPose>) => void;
}

/** Scene units that the shorter side of a flat stage shows. */
const flatExtent = 2.8;
/** A drag of the gizmo that ends over a layer is followed by a click on it within this time. */
const clickDelayMs = 140;
const samePlane = 0.000001;

/** Layers in one plane are hit in the order in which they are seen: the last one first. */
const layeredEvents: typeof events = (store) => ({
  ...events(store),
  filter: (hits) =>
    [...hits].sort((a, b) =>
      Math.abs(a.distance - b.distance) < samePlane
        ? b.object.renderOrder - a.object.renderOrder
        : a.distance - b.distance,
    ),
});

/** The stage renders on demand: this requests a frame after every change of the editor. */
function FrameRequests() {
  const invalidate = useThree((state: RootState) => state.invalidate);
  useEffect(() => editorStore.subscribe(() => invalidate()), [invalidate]);
  return null;
}

function StageControls({ isFlat }: { isFlat: boolean }) {
  const { camera, gl, invalidate, set } = useThree();
  useEffect(() => {
    const controls = new OrbitControls(camera, gl.domElement);
    if (isFlat) {
      controls.enableRotate = false;
      controls.mouseButtons.LEFT = MOUSE.PAN;
      controls.touches.ONE = TOUCH.PAN;
    }
    const onChange = () => invalidate();
    controls.addEventListener('change', onChange);
    set({ controls });
    return () => {
      controls.removeEventListener('change', onChange);
      controls.dispose();
      set({ controls: null });
    };
  }, [camera, gl, invalidate, set, isFlat]);
  return null;
}

function FlatZoom() {
  const camera = useThree((state: RootState) => state.camera);
  const { width, height } = useThree((state: RootState) => state.size);
  useEffect(() => {
    camera.zoom = Math.min(width, height) / flatExtent;
    camera.updateProjectionMatrix();
  }, [camera, width, height]);
  return null;
}

/** The effect at the current time, with a gizmo for the selected layer. */
export function EffectStage(props: EffectStageProps) {
  const { clip, track, playing, time, previewPose, hiddenLayers, select } = props;
  const dragEnd = useRef(Number.NEGATIVE_INFINITY);
  const isFlat = clip.space === '2d';
  const onSelect = (layer: number) => {
    if (performance.now() - dragEnd.current > clickDelayMs) select(layer);
  };
  return (
    <Canvas
      key={clip.space}
      frameloop="demand"
      dpr={[1, 2]}
      orthographic={isFlat}
      camera={isFlat ? { position: [0, 0, 5] } : { position: [1.4, 1, 2.6], fov: 45 }}
      events={layeredEvents}
    >
      <color attach="background" args={['#202020']} />
      <StageGrid isFlat={isFlat} floor={clip.id === 'healing-hp' ? -0.01 : -0.7} />
      <FrameRequests />
      <StageControls isFlat={isFlat} />
      {isFlat && <FlatZoom />}
      <EffectClipRenderer
        clip={clip}
        time={time}
        hiddenLayers={hiddenLayers}
        {...(!playing && { selected: track, onSelect })}
        {...(previewPose && { previewPose })}
      />
      <EffectGizmo {...props} dragEnd={dragEnd} />
    </Canvas>
  );
}
