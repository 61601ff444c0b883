/*
 * Checks the first-person view of each skin: the ends of both sleeves must run backwards and down
 * from the shoulders, and undoing must bring back the very same geometry and material.
 */
import { Vector3 } from 'three';
import { expect, it } from 'vitest';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { cloneCharacterWithSkin } from './characterSkin.ts';
import { listBones, listSkinnedMeshes } from './cloneModel.ts';
import { keepArmsOnly } from './keepArmsOnly.ts';
import { readCharacter } from './readCharacter.ts';

const base = await readCharacter('player');

it.each(['player', ...tableArenaSkinIds])(
  "in %s's own view both sleeves lead out of the picture",
  async (skin) => {
    const { scene } = skin === 'player' ? base : await readCharacter(skin);
    const character = cloneCharacterWithSkin(base.scene, scene, skin !== 'player', base.animations);
    const mesh = listSkinnedMeshes(character)[0]!;
    const { geometry: whole, material } = mesh;
    const showAgain = keepArmsOnly(character);
    const fading = mesh.material;
    character.updateMatrixWorld(true);
    // The cut geometry still holds the hidden vertices, so only those its index refers to count as
    // shown.
    const shown = new Set(mesh.geometry.index!.array);
    const points = [...shown].map((vertex) =>
      mesh.localToWorld(mesh.getVertexPosition(vertex, new Vector3())),
    );
    for (const [side, name] of [
      [1, /(^|_)l_upperarm$/i],
      [-1, /(^|_)r_upperarm$/i],
    ] as const) {
      const shoulder = listBones(character).find((bone) => name.test(bone.name))!;
      const { x, y, z } = shoulder.getWorldPosition(new Vector3());
      // Picks the drawn-out ends on this side of the body: they are moved back by 0.4, so they
      // pass the limit of 0.3 behind the shoulder.
      const ends = points.filter((point) => point.x * side > 0 && point.z < z - 0.3);
      expect(ends.length).toBeGreaterThan(30);
      for (const end of ends) {
        // The ends are also moved down by 0.55, which leaves some room for where they started.
        expect(end.y).toBeLessThan(y - 0.4);
        expect(Math.abs(end.x - x)).toBeLessThan(0.15);
      }
    }
    showAgain();
    expect(mesh.geometry === whole).toBe(true);
    expect(mesh.material === material).toBe(true);
    // The view comes back after every shot at oneself, and new materials would have their shaders compiled.
    keepArmsOnly(character);
    expect(mesh.material === fading).toBe(true);
  },
);
