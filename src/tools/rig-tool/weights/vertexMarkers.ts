/*
 * Draws a white point at each vertex of the editable meshes while the weight tool is in vertex
 * mode. An update first drops the clouds of meshes that are no longer shown, then creates the
 * missing ones and writes the posed vertices into all that remain. Clouds are kept between
 * updates, so a new pose only rewrites their numbers.
 */
import { BufferAttribute, BufferGeometry, Points, PointsMaterial, type SkinnedMesh } from 'three';
import { controls } from '../page/controls.ts';
import { posedVertices } from '../skinning/posedVertices.ts';
import { drawNearer } from '../stage/drawNearer.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { editableSkinnedMeshes, weightTool } from './weightTool.ts';

// On slanted surfaces half of each point would be hidden.
const material = drawNearer(
  new PointsMaterial({ color: 0xffffff, size: 3, sizeAttenuation: false, depthWrite: false }),
  0.00002,
);

/**
 * Clouds in the scene by their mesh; whoever takes one out of the scene must delete it here too,
 * or it would be reused unseen.
 */
const clouds = new Map<SkinnedMesh, Points>();

function createCloud({ geometry }: SkinnedMesh): Points {
  const places = new Float32Array(geometry.getAttribute('position').count * 3);
  const cloud = new Points(
    new BufferGeometry().setAttribute('position', new BufferAttribute(places, 3)),
    material,
  );
  // Three keeps a bounding sphere once computed, which would not follow the rewritten places and
  // could hide the cloud.
  cloud.frustumCulled = false;
  scene.add(cloud);
  return cloud;
}

export function removeVertexMarkers(kept: readonly SkinnedMesh[] = []) {
  for (const [mesh, cloud] of clouds) {
    if (kept.includes(mesh)) continue;
    cloud.removeFromParent();
    // The material stays, since all clouds share it.
    cloud.geometry.dispose();
    clouds.delete(mesh);
  }
}

/** Shows the vertices that can be clicked. */
export function updateVertexMarkers() {
  const isShown = controls.weightTool.checked && weightTool.mode === 'vertex' && !viewerState.rigPreview;
  const meshes = isShown ? editableSkinnedMeshes() : [];
  removeVertexMarkers(meshes);
  for (const mesh of meshes) {
    const cloud = clouds.get(mesh) ?? createCloud(mesh);
    clouds.set(mesh, cloud);
    const places = cloud.geometry.getAttribute('position') as BufferAttribute;
    posedVertices(mesh, 'position', places.array as Float32Array);
    // Three uploads the array again only after this mark.
    places.needsUpdate = true;
  }
}
