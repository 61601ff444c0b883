import { Mesh, type Object3D, Texture } from 'three';

/** Scenes that show a model now. */
const holders = new Map<Object3D, number>();

/**
 * Models stay in memory for the next match, but the graphics card shall keep none that no scene shows. The answer
 * ends the holding; a released model goes back to the card when it is shown again.
 */
export function holdModel(model: Object3D): () => void {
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
