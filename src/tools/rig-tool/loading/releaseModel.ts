import { type Material, Mesh, type Object3D, SkinnedMesh, Texture } from 'three';

/** Frees a model's graphics memory; what another model shares with it is uploaded again when it is drawn. */
export function releaseModel(
  model: Object3D,
  materialOf = (mesh: Mesh): Material | Material[] => mesh.material,
) {
  model.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    node.geometry.dispose();
    if (node instanceof SkinnedMesh) node.skeleton.dispose();
    for (const material of [materialOf(node)].flat()) {
      for (const value of Object.values(material)) if (value instanceof Texture) value.dispose();
      material.dispose();
    }
  });
}
