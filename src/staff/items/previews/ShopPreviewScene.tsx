/*
 * Lights and poses a character, frames its upper half and gives the parent access to the canvas.
 * The model and the framing share one group ref: the model fills it, and the framing measures it
 * before placing the camera in each frame. The posed width is kept after its first measurement, so
 * another body needs a fresh mount, which the key in CharacterPreviews brings about.
 */
import { useFrame, useThree } from '@react-three/fiber';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { Box3, type Group, Mesh, type Object3D, OrthographicCamera, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useShopPreviewCharacter } from '#shop/preview/useShopPreviewCharacter.ts';

interface ShopPreviewSceneProps {
  bodyUrl: string;
  /** Receives a function that returns the canvas with the last frame. */
  onCaptureReady: (readCanvas: () => HTMLCanvasElement) => void;
}

export function ShopPreviewScene({ bodyUrl, onCaptureReady }: ShopPreviewSceneProps) {
  const group = useRef<Group>(null);
  return (
    <>
      <ambientLight intensity={0.85} />
      <hemisphereLight color="#fff4e5" groundColor="#8aa0c8" intensity={0.55} />
      <directionalLight position={[1.2, 2.4, 3.5]} intensity={1.35} />
      <directionalLight position={[-1.4, 1.2, 2]} intensity={0.4} />
      <PreviewCharacterModel bodyUrl={bodyUrl} groupRef={group} />
      <PreviewAutoFrame groupRef={group} />
      <CanvasCaptureBridge onReady={onCaptureReady} />
    </>
  );
}

interface PreviewCharacterModelProps {
  bodyUrl: string;
  groupRef: RefObject<Group | null>;
}

function PreviewCharacterModel({ bodyUrl, groupRef }: PreviewCharacterModelProps) {
  const character = useShopPreviewCharacter(bodyUrl, false);
  return (
    <group ref={groupRef}>
      <primitive object={character} />
    </group>
  );
}

/** World-space box of everything visible, in the rest pose. */
function visibleMeshBounds(root: Object3D): Box3 {
  const bounds = new Box3();
  // Ancestors and descendants are brought up to date first, since the boxes below are moved into
  // world space by `matrixWorld`.
  root.updateWorldMatrix(true, true);
  root.traverseVisible((node) => {
    if (!(node instanceof Mesh)) return;
    if (!node.geometry.boundingBox) node.geometry.computeBoundingBox();
    const { boundingBox } = node.geometry;
    if (boundingBox) bounds.union(boundingBox.clone().applyMatrix4(node.matrixWorld));
  });
  return bounds;
}

/** Width, about the vertical line through `center`, of everything in the posed character above `lower`. */
function measurePosedWidth(root: Object3D, lower: number, center: number): number {
  const point = new Vector3();
  let reach = 0;
  root.traverseVisible((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const { count } = mesh.geometry.getAttribute('position');
    for (let vertex = 0; vertex < count; vertex += 1) {
      // `getVertexPosition` applies morphs and bones, which the geometry's own box leaves out. The
      // world matrices must be current; `visibleMeshBounds` has updated them earlier in the same
      // frame.
      mesh.getVertexPosition(vertex, point).applyMatrix4(mesh.matrixWorld);
      if (point.y > lower) reach = Math.max(reach, Math.abs(point.x - center));
    }
  });
  // Twice the farthest reach, so the view stays centred: with `center` 0, a hat from -0.3 to 0.5
  // gives 1.0, not 0.8.
  return 2 * reach;
}

/** Fills the view with the upper half of the character, seen from the front; wide hats are not cut. */
function PreviewAutoFrame({ groupRef }: { groupRef: RefObject<Group | null> }) {
  const width = useRef<number | null>(null);
  useFrame(({ camera, size }) => {
    if (!groupRef.current) return;
    const bounds = visibleMeshBounds(groupRef.current);
    // Without visible meshes the box is empty and has no usable centre, so the camera stays as it
    // is.
    if (bounds.isEmpty()) return;
    const lower = (bounds.min.y + bounds.max.y) / 2;
    const upper = bounds.max.y;
    const center = bounds.getCenter(new Vector3()).setY((lower + upper) / 2);
    camera.up.set(0, 1, 0);
    camera.position.copy(center).add(new Vector3(0, 0, 4));
    camera.lookAt(center);
    if (!(camera instanceof OrthographicCamera)) return;
    // Walks through every vertex, so it runs once rather than per frame; later movement does not
    // change the zoom.
    width.current ??= measurePosedWidth(groupRef.current, lower, center.x);
    // Zoom is pixels per world unit, with a 4% margin. For a height of 512, a box from 0 to 2 and
    // a width of 1.2, the larger of 1 and 1.2 gives 512 / 1.248, about 410. The 0.01 prevents
    // division by zero.
    camera.zoom = size.height / (Math.max(upper - lower, width.current, 0.01) * 1.04);
    camera.near = 0.01;
    camera.far = 40;
    camera.updateProjectionMatrix();
  }, frameOrder.camera);
  return null;
}

function CanvasCaptureBridge({ onReady }: { onReady: ShopPreviewSceneProps['onCaptureReady'] }) {
  const renderer = useThree((state) => state.gl);
  // The parent passes a new callback at each render and sets state in it. As a dependency of the
  // effect it would report, render and report again without end.
  const report = useEffectEvent(onReady);
  useEffect(() => {
    // Zero alpha leaves the ground transparent in the exported picture.
    renderer.setClearColor(0x000000, 0);
    report(() => renderer.domElement);
  }, [renderer]);
  return null;
}
