/*
 * Places the posed figure on a turntable with a shadow floor and a light, and turns it on each
 * frame. A layout effect measures the figure, frames the camera and positions everything else from
 * that result, then reports readiness. The frame callback advances the shared turntable state,
 * which is mutated in place, so turning needs no React render.
 */
import { useFrame, useThree } from '@react-three/fiber';
import { useLayoutEffect, useRef } from 'react';
import { type DirectionalLight, type Group, type Mesh, OrthographicCamera } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { frameFigure, measureFigure } from './framing.ts';
import { spin, type TurntableState } from './turntable.ts';
import { useShopPreviewCharacter } from './useShopPreviewCharacter.ts';

interface PreviewTurntableProps {
  bodyUrl: string;
  turntable: TurntableState;
  /** Called each time the figure has been framed. */
  onReady: () => void;
}

/** The turning figure, its shadow, and the light that casts it. */
export function PreviewTurntable({ bodyUrl, turntable, onReady }: PreviewTurntableProps) {
  const figure = useShopPreviewCharacter(bodyUrl, true);
  const camera = useThree((state) => state.camera);
  const view = useThree((state) => state.size);
  const table = useRef<Group>(null);
  const offset = useRef<Group>(null);
  const ground = useRef<Mesh>(null);
  const lamp = useRef<DirectionalLight>(null);

  useLayoutEffect(() => {
    const [turning, centering, floor, light] = [table.current, offset.current, ground.current, lamp.current];
    if (!turning || !centering || !floor || !light) return;
    // A view without size would give a zoom of 0, so framing waits until the size changes.
    if (!(camera instanceof OrthographicCamera) || view.width === 0 || view.height === 0) return;
    figure.traverse((node) => {
      node.castShadow = true;
    });
    // The measurement is relative to the figure's parent, so the current turn does not affect it.
    const frame = frameFigure(measureFigure(figure), camera, view);
    const { x, z } = frame.floor;
    // The two shifts cancel out at angle 0 and move the axis to the figure's centre: with x = 2
    // the outer group sits at 2 and the inner one at -2.
    turning.position.set(x, 0, z);
    centering.position.set(-x, 0, -z);
    floor.position.copy(frame.floor);
    floor.scale.setScalar(8 * frame.size);
    light.position.copy(frame.light);
    light.target.position.copy(frame.floor);
    // The light's target is not part of the scene, so its world matrix is not updated by
    // rendering.
    light.target.updateMatrixWorld();
    const reach = 1.5 * frame.size;
    const eye = light.shadow.camera;
    Object.assign(eye, { left: -reach, right: reach, bottom: -reach, top: reach });
    Object.assign(eye, { near: 0.1 * frame.size, far: 8 * frame.size });
    // Changed bounds take effect only once the projection matrix is rebuilt.
    eye.updateProjectionMatrix();
    onReady();
  }, [figure, camera, view, onReady]);

  useFrame((_, seconds) => {
    spin(turntable, seconds);
    table.current?.rotation.set(0, turntable.angle, 0);
  }, frameOrder.scene);

  return (
    <>
      <group ref={table}>
        <group ref={offset}>
          <primitive object={figure} />
        </group>
      </group>
      <mesh ref={ground} rotation-x={-Math.PI / 2} receiveShadow>
        <planeGeometry />
        <shadowMaterial color="#182331" opacity={0.62} depthWrite={false} />
      </mesh>
      <directionalLight
        ref={lamp}
        intensity={1.35}
        castShadow
        shadow-mapSize={[1024, 1024]}
        shadow-bias={-0.00005}
      />
    </>
  );
}
