/*
 * Checks how material extras are read, how materials are patched and how galaxy skins are merged,
 * without a renderer. Since no shader is compiled, the tests judge a patch by the material's
 * identity and its program cache key, and a merge by the scene tree and the extras. Materials are
 * built with small pictures in map and emissiveMap, because slots without a texture cannot be
 * patched.
 */
import {
  BoxGeometry,
  DataTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Skeleton,
  SkinnedMesh,
} from 'three';
import { describe, expect, it } from 'vitest';
import { applyMaterialPatches } from './applyMaterialPatches.ts';
import { GalaxyProjectionMaterial } from './GalaxyProjectionMaterial.ts';
import { mergeGalaxySkin } from './galaxySkin.ts';
import { getTextureAnimationPreset, isCameraFacingSlot, listCameraFacingSlots } from './materialExtras.ts';
import { setCameraFacingSlot, setTextureAnimationPreset } from './materialPatch.ts';
import { textureSlots } from './textureSlots.ts';

/**
 * Two pixels of four bytes each, so the aspect is 2 / 1 = 2, the value expected in the merged
 * galaxy extras.
 */
const picture = () => new DataTexture(new Uint8Array(8), 2, 1);

function createMaterial(extras: object): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ map: picture(), emissiveMap: picture() });
  // The extras are copied so that setters do not add keys to the caller's object.
  material.userData = { ...extras };
  return material;
}

// The slots are parsed from three.js shader text with a regular expression. If that text changed
// its form, the map would just come out empty, and this test would show it.
it("the engine's shaders still name a coordinate for each texture", () => {
  expect([...textureSlots.keys()]).toEqual(expect.arrayContaining(['map', 'emissiveMap', 'normalMap']));
  expect(textureSlots.has('displacementMap')).toBe(false);
  expect(textureSlots.get('map')).toMatchObject({ coordinate: 'vMapUv', transform: 'mapTransform' });
});

describe('extras', () => {
  it('a list of slots is read whatever its order, and written sorted', () => {
    const material = createMaterial({ nuvaroCameraFacingTextures: ' map  emissiveMap map nonsense' });
    expect(listCameraFacingSlots(material)).toEqual(['emissiveMap', 'map']);
    // This material has no normal map, so the call changes nothing and normalMap is missing from
    // the list below.
    setCameraFacingSlot(material, 'normalMap', true);
    setCameraFacingSlot(material, 'map', false);
    expect(material.userData.nuvaroCameraFacingTextures).toBe('emissiveMap');
    setCameraFacingSlot(material, 'emissiveMap', false);
    expect(material.userData.nuvaroCameraFacingTextures).toBe('');
    // An empty list still counts as a setting, so the fallback of true is not used.
    expect(isCameraFacingSlot(material, 'map', true)).toBe(false);
  });

  // The rows cover precedence and bad values: the older wave key counts only when it is exactly
  // true, a preset for the slot overrides it, an inherited name is no preset, and a sway with
  // period 0 is ignored.
  it.each<[object, string]>([
    [{}, 'none'],
    [{ nuvaroAquaWave: true }, 'wave'],
    [{ nuvaroAquaWave: 'yes' }, 'none'],
    [{ nuvaroAquaWave: true, nuvaroTextureAnimations: { map: 'zoom-in' } }, 'zoom-in'],
    [{ nuvaroAquaWave: true, nuvaroTextureAnimations: { map: 'none' } }, 'none'],
    [{ nuvaroTextureAnimations: { map: 'toString' } }, 'none'],
    [
      {
        nuvaroCameraFacingTextures: 'map',
        nuvaroCameraFacingTextureMotion: { map: { amplitude: 0.1, period: 3 } },
      },
      'pan-horizontal',
    ],
    [
      {
        nuvaroCameraFacingTextures: 'map',
        nuvaroCameraFacingTextureMotion: { map: { amplitude: 0.1, period: 0 } },
      },
      'none',
    ],
  ])('%j animates the colour map with %s', (extras, preset) => {
    expect(getTextureAnimationPreset(createMaterial(extras), 'map')).toBe(preset);
  });
});

describe('patches', () => {
  it('a material of two bodies becomes two, one of them the original', () => {
    const material = createMaterial({ nuvaroTextureAnimations: { map: 'wave' } });
    // The two boxes have equal sizes but are different objects. Copies are made per geometry
    // object, so the first and third mesh share the original material.
    const [one, other] = [new BoxGeometry(), new BoxGeometry()];
    const meshes = [one, other, one].map((geometry) => new Mesh(geometry, material));
    applyMaterialPatches(new Group().add(...meshes));
    expect(meshes[0]!.material).toBe(material);
    expect(meshes[2]!.material).toBe(material);
    expect(meshes[1]!.material).not.toBe(material);
    // Equal keys let three.js use one compiled program for the original and its copy.
    expect(meshes[1]!.material.customProgramCacheKey()).toBe(material.customProgramCacheKey());
  });

  it('another animation compiles another shader; nothing asked leaves a material alone', () => {
    const plain = new MeshBasicMaterial({ map: picture() });
    const key = plain.customProgramCacheKey();
    // The mesh is itself the root here, since a traversal starts with the node it is called on.
    applyMaterialPatches(new Mesh(new BoxGeometry(), plain));
    expect(plain.customProgramCacheKey()).toBe(key);
    setTextureAnimationPreset(plain, 'map', 'wave');
    const wave = plain.customProgramCacheKey();
    setTextureAnimationPreset(plain, 'map', 'zoom-in');
    // The unpatched, wave and zoom-in keys must all differ, or three.js could reuse the wrong
    // program.
    expect(new Set([key, wave, plain.customProgramCacheKey()]).size).toBe(3);
  });
});

describe('galaxy skins', () => {
  // Both parts use this geometry and the skeleton below, because a bandage is recognised by
  // sharing them with its body. The box is 2 high and centred on the origin, which gives the
  // expected height and centre.
  const geometry = new BoxGeometry(1, 2, 1);
  const skeleton = new Skeleton([]);
  function createPart(extras: object): SkinnedMesh {
    const part = new SkinnedMesh(geometry, createMaterial(extras));
    part.skeleton = skeleton;
    return part;
  }

  it('body and bandage become one mesh, which is known again when its model is saved and loaded', () => {
    const body = createPart({ nuvaroGalaxyProjection: 'body' });
    const root = new Group().add(body, createPart({ nuvaroGalaxyProjection: 'bandage' }));
    mergeGalaxySkin(root);
    expect(root.children).toEqual([body]);
    const { material } = body;
    expect(material).toBeInstanceOf(GalaxyProjectionMaterial);
    if (Array.isArray(material)) throw new Error('One material');
    expect(material.userData.nuvaroGalaxyProjection).toEqual({
      role: 'combined',
      center: [0, 0, 0],
      height: 2,
      aspect: 2,
    });
    // The body's picture faces the camera by default and has moved to emissiveMap. The bandage's
    // picture has no such default, so map is not listed.
    expect(listCameraFacingSlots(material)).toEqual(['emissiveMap']);
    // A plain standard material with the merged extras takes the place of a loaded model; its role
    // alone must bring back the galaxy material.
    const loaded = createPart(material.userData);
    mergeGalaxySkin(new Group().add(loaded));
    expect(loaded.material).toBeInstanceOf(GalaxyProjectionMaterial);
  });

  it('a body without a bandage shows its own picture to the camera', () => {
    const body = createPart({ nuvaroGalaxyProjection: 'body' });
    mergeGalaxySkin(new Group().add(body));
    expect(body.material).not.toBeInstanceOf(GalaxyProjectionMaterial);
    // The default for a lone body is written into its extras, where the patch finds it. Wrapping
    // and flattening handles the type, which allows one material or an array.
    expect([body.material].flat().map(listCameraFacingSlots)).toEqual([['map']]);
  });
});
