/*
 * Lays a black wireframe over the shown meshes, with one overlay per source mesh kept in a map
 * between updates. An update works out which meshes are shown, drops the overlays of the others,
 * then creates or refreshes the rest. An overlay shares its mesh's geometry, morph influences and
 * skeleton, so it follows those by itself. Its world placement is only copied, so the update has
 * to run again after a mesh has moved.
 */
import { Mesh, MeshBasicMaterial, type Object3D, SkinnedMesh } from 'three';
import { controls } from '../page/controls.ts';
import { drawNearer } from '../stage/drawNearer.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';

const wireframeOverlayMaterial = drawNearer(
  new MeshBasicMaterial({ color: 0x000000, wireframe: true, transparent: true, depthWrite: false }),
  0.00001,
);

const overlays = new Map<Mesh, Mesh>();

/**
 * Climbs through the parents, since a hidden ancestor hides the node too. A node whose chain ends
 * before the scene is detached and counts as not shown.
 */
function isOnStage(node: Object3D): boolean {
  for (let place: Object3D | null = node; place; place = place.parent) {
    if (!place.visible) return false;
    if (place === scene) return true;
  }
  return false;
}

function listShownMeshes(): Set<Mesh> {
  const { rigPreview, meshes } = viewerState;
  if (!controls.wireframe.checked || !controls.showMesh.checked) return new Set();
  if (!rigPreview) return new Set(meshes.filter(isOnStage));
  const shown = new Set<Mesh>();
  // The overlays copy world matrices, so these must be current before the meshes are collected.
  rigPreview.root.updateMatrixWorld();
  rigPreview.root.traverseVisible((node) => {
    if (node instanceof Mesh) shown.add(node);
  });
  return shown;
}

function createOverlay({ geometry }: Mesh, isSkinned: boolean): Mesh {
  const overlay = isSkinned
    ? new SkinnedMesh(geometry, wireframeOverlayMaterial)
    : new Mesh(geometry, wireframeOverlayMaterial);
  // The matrix is written directly; automatic updates would rebuild it from the overlay's
  // untouched position, rotation and scale.
  overlay.matrixAutoUpdate = false;
  overlay.frustumCulled = false;
  overlay.renderOrder = 1;
  scene.add(overlay);
  return overlay;
}

/** Outlines the triangles of all shown meshes. */
export function updateWireframeOverlays() {
  const shown = listShownMeshes();
  for (const [mesh, overlay] of overlays) {
    if (shown.has(mesh)) continue;
    overlay.removeFromParent();
    overlays.delete(mesh);
  }
  for (const mesh of shown) {
    const overlay = overlays.get(mesh) ?? createOverlay(mesh, mesh instanceof SkinnedMesh);
    overlays.set(mesh, overlay);
    overlay.geometry = mesh.geometry;
    // The overlay is a direct child of the scene, so the mesh's world matrix can serve as its
    // local one.
    overlay.matrix.copy(mesh.matrixWorld);
    overlay.matrixWorldNeedsUpdate = true;
    overlay.morphTargetInfluences = mesh.morphTargetInfluences;
    if (!(overlay instanceof SkinnedMesh) || !(mesh instanceof SkinnedMesh)) continue;
    overlay.skeleton = mesh.skeleton;
    overlay.bindMode = mesh.bindMode;
    overlay.bindMatrix.copy(mesh.bindMatrix);
    overlay.bindMatrixInverse.copy(mesh.bindMatrixInverse);
  }
}
