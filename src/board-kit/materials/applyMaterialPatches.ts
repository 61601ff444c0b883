import { type BufferGeometry, type Material, Mesh, type Object3D } from 'three';
import { planPatch } from './materialExtras.ts';
import { cloneMaterialWithPatch, refreshMaterialPatch } from './materialPatch.ts';
import { canPatchTextureSlot, textureSlots } from './textureSlots.ts';

/**
 * Patches the shaders of all materials below a node whose extras ask for it. A patch contains the body's size, so
 * bodies that share a material get copies of it.
 */
export function applyMaterialPatches(root: Object3D, patchAll = false) {
  const patched = new Map<Material, Map<BufferGeometry, Material>>();

  function patch(material: Material, geometry: BufferGeometry): Material {
    const plan = planPatch(material);
    const isAsked = plan.projected.length + plan.animated.length > 0;
    const canBeAsked =
      patchAll && [...textureSlots.keys()].some((slot) => canPatchTextureSlot(material, slot));
    if (!isAsked && !canBeAsked) return material;
    const known = patched.get(material) ?? new Map<BufferGeometry, Material>();
    patched.set(material, known);
    let own = known.get(geometry);
    if (!own) {
      own = known.size === 0 ? material : cloneMaterialWithPatch(material);
      if (own === material) refreshMaterialPatch(material, plan);
      known.set(geometry, own);
    }
    return own;
  }

  root.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const { geometry } = mesh;
    mesh.material = Array.isArray(mesh.material)
      ? mesh.material.map((material: Material) => patch(material, geometry))
      : patch(mesh.material, geometry);
  });
}
