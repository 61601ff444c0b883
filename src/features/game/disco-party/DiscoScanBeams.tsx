/*
 * Draws four additive beams whose brightness follows the music. Each has a plane and a material of
 * its own, because the opacity differs from beam to beam. The frame callback smooths the music
 * into one level, hides the group when that has faded, and otherwise moves the planes and writes
 * their opacities. The shader turns the flat planes into soft shafts.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { AdditiveBlending, Color, DoubleSide, type Group, ShaderMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { readDiscoMusicLevels } from './music.ts';

const discoBeamColors = ['#ff2bd6', '#2bfff2', '#ffe600', '#7a3cff'];

const vertexShader = `
  varying vec2 vUv;
  void main() {
    vUv = uv;
    gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  }`;

/**
 * Across the plane the light peaks in the middle and is 0 at both edges; halfway between them it
 * is 0.5 to the power of 2.4, about 0.19. Along the height it fades in over the lowest 12 percent
 * and out from 55 percent up. The colour is already multiplied by alpha, which the material must
 * declare, or blending would apply alpha twice.
 */
const fragmentShader = `
  uniform vec3 color;
  uniform float opacity;
  varying vec2 vUv;
  void main() {
    float core = 1.0 - abs(2.0 * vUv.x - 1.0);
    float beam = pow(smoothstep(0.0, 1.0, core), 2.4);
    float fade = smoothstep(0.0, 0.12, vUv.y) * (1.0 - smoothstep(0.55, 1.0, vUv.y));
    float alpha = beam * fade * opacity;
    if (alpha < 0.004) discard;
    gl_FragColor = vec4(color * alpha, alpha);
  }`;

const createBeam = (color: string) =>
  new ShaderMaterial({
    uniforms: { color: { value: new Color(color) }, opacity: { value: 0 } },
    vertexShader,
    fragmentShader,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    blending: AdditiveBlending,
    premultipliedAlpha: true,
  });

/** Upright beams of light that sweep over the floor while the music plays. */
export function DiscoScanBeams() {
  const group = useRef<Group>(null);
  const level = useRef(0);
  const materials = useMemo(() => discoBeamColors.map(createBeam), []);
  useEffect(
    () => () => {
      for (const material of materials) material.dispose();
    },
    [materials],
  );

  useFrame(({ clock }) => {
    if (!group.current) return;
    const { bass, energy, hit } = readDiscoMusicLevels();
    const target = Math.min(1, 1.15 * energy + 0.35 * bass + 0.85 * hit);
    // Smoothing goes on while the group is hidden, so the beams can come back. From full level,
    // silence hides them after 15 frames.
    level.current += (target - level.current) * 0.28;
    group.current.visible = level.current > 0.01;
    if (!group.current.visible) return;
    const time = clock.elapsedTime;
    // The children are matched with the materials by index, so the group may hold nothing but the
    // beams, in the same order.
    for (const [index, beam] of group.current.children.entries()) {
      const turn = time * (0.55 + 0.18 * index) + (index * Math.PI) / 2.1;
      beam.position.x = Math.sin(turn) * (2.6 + 0.45 * (index % 2));
      beam.position.z = 1.15 * Math.cos(0.65 * turn + index) - 0.35;
      beam.rotation.y = Math.sin(0.5 * turn) * 0.55 + 0.35 * index;
      beam.rotation.z = 0.12 * Math.sin(0.8 * turn);
      // Swings between 0.1 and 1, at another speed for each beam.
      const flicker = 0.55 + 0.45 * Math.sin(time * (6 + 1.7 * index) + index);
      const opacity = materials[index]?.uniforms.opacity;
      if (opacity) opacity.value = level.current * (0.22 + 0.35 * flicker + 0.55 * hit ** 2);
    }
  }, frameOrder.environment);

  return (
    <group ref={group}>
      {materials.map((material) => (
        <mesh key={material.uuid} position-y={2.05} material={material}>
          <planeGeometry args={[1.35, 4.4]} />
        </mesh>
      ))}
    </group>
  );
}
