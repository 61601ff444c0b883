import { Mesh, type Object3D, Texture } from 'three';

/** Number of scenes that currently show each model. */
const holders = new Map<Object3D, number>();

/**
 * Counts a scene as a user of the model and returns a function that ends it. After the last user the model's graphics
 * memory is released; the model itself stays for the next match and is uploaded again when it is shown.
 */
export function retainModel(model: Object3D): () => void {
  holders.set(model, (holders.get(model) ?? 0) + 1);
  return () => {
    const left = (holders.get(model) ?? 1) - 1;
    holders.set(model, left);
    if (left > 0) return;
    holders.delete(model);
    releaseModel(model);
  };
}

function releaseModel(model: Object3D) {
  model.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    mesh.geometry.dispose();
    for (const material of [mesh.material].flat()) {
      for (const value of Object.values(material)) if (value instanceof Texture) value.dispose();
      material.dispose();
    }
  });
}
