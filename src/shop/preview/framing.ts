import { Box3, Matrix4, Mesh, type Object3D, type OrthographicCamera, Vector3 } from 'three';

/** From the figure towards the camera. */
const back = new Vector3(0.1, 0.18, 1).normalize();
const right = new Vector3(back.z, 0, -back.x).normalize();
const up = back.clone().cross(right);
/** From the floor towards the light; 1 high, so that a shadow is as long as its caster is high times the rest. */
const toLight = new Vector3(0, 1, 0)
  .addScaledVector(right, -0.37)
  .addScaledVector(new Vector3(back.x, 0, back.z).normalize(), 0.64);
const lightSlope = toLight.dot(right);

/** Where a posed figure lies, as the camera sees it. */
interface FigureExtent {
  box: Box3;
  left: number;
  right: number;
  /** How far its shadow reaches to the right on a floor at height 0. */
  shadowRight: number;
  bottom: number;
  top: number;
}

function isShown(node: Object3D, root: Object3D): boolean {
  for (let place: Object3D | null = node; place; place = place === root ? null : place.parent) {
    if (!place.visible) return false;
  }
  return true;
}

/** Measures every visible vertex in its current pose, in the coordinates of the figure's parent. */
export function measureFigure(figure: Object3D): FigureExtent {
  const extent: FigureExtent = {
    box: new Box3(),
    left: Number.POSITIVE_INFINITY,
    right: Number.NEGATIVE_INFINITY,
    shadowRight: Number.NEGATIVE_INFINITY,
    bottom: Number.POSITIVE_INFINITY,
    top: Number.NEGATIVE_INFINITY,
  };
  figure.updateWorldMatrix(true, true);
  const toParent = figure.parent ? figure.parent.matrixWorld.clone().invert() : new Matrix4();
  const point = new Vector3();
  figure.traverse((mesh) => {
    if (!(mesh instanceof Mesh) || !isShown(mesh, figure)) return;
    const place = toParent.clone().multiply(mesh.matrixWorld);
    const count = mesh.geometry.getAttribute('position')?.count ?? 0;
    for (let vertex = 0; vertex < count; vertex += 1) {
      mesh.getVertexPosition(vertex, point).applyMatrix4(place);
      const across = point.dot(right);
      const along = point.dot(up);
      extent.box.expandByPoint(point);
      extent.left = Math.min(extent.left, across);
      extent.right = Math.max(extent.right, across);
      extent.shadowRight = Math.max(extent.shadowRight, across - lightSlope * point.y);
      extent.bottom = Math.min(extent.bottom, along);
      extent.top = Math.max(extent.top, along);
    }
  });
  if (extent.box.isEmpty()) throw new Error('Character preview has no visible mesh');
  return extent;
}

/** Places of what stands round the figure. */
export interface PreviewFrame {
  /** The axis of the turntable, on the floor. */
  floor: Vector3;
  light: Vector3;
  /** The figure's longest side. */
  size: number;
}

/** Points the camera so that the figure and its shadow fill the view, which is given in CSS pixels. */
export function frameFigure(
  extent: FigureExtent,
  camera: OrthographicCamera,
  view: { width: number; height: number },
): PreviewFrame {
  const { box } = extent;
  const center = box.getCenter(new Vector3());
  const sides = box.getSize(new Vector3());
  const height = Math.max(sides.y, 0.01);
  const size = Math.max(height, sides.x, sides.z);
  const floor = new Vector3(center.x, box.min.y - 0.001 * height, center.z);

  const middle = (extent.left + extent.right) / 2;
  const shadowRight = extent.shadowRight + lightSlope * floor.y;
  const width = 2 * (Math.max(extent.right, shadowRight) - middle) + 0.03 * height;
  camera.zoom = Math.min(view.width / width, view.height / (extent.top - extent.bottom + 0.05 * height));
  const visibleHeight = view.height / camera.zoom;
  /** Leaves 2.5 % of the view below the feet. */
  const lookHeight = extent.bottom + 0.475 * visibleHeight;
  const target = center
    .clone()
    .addScaledVector(right, middle - center.dot(right))
    .addScaledVector(up, lookHeight - center.dot(up));
  camera.position.copy(target).addScaledVector(back, 3 * size);
  camera.near = 0.01 * size;
  camera.far = 8 * size;
  camera.lookAt(target);
  camera.updateProjectionMatrix();
  return { floor, light: floor.clone().addScaledVector(toLight, 4 * size), size };
}
