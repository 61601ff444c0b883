import { type Bone, type BufferGeometry, type Skeleton, Vector2, Vector3 } from 'three';
import { isBone } from './cloneModel.ts';

/** Distance by which the ends of the sleeves are moved. */
const backwards = 0.4;
const downwards = 0.55;

/**
 * For a first-person view: draws the ends of the sleeves out below the camera, since arms that end at the shoulder
 * would float in view. Changes the geometry's attributes.
 */
export function lengthenSleeves(arms: BufferGeometry, { bones, boneInverses }: Skeleton, upperArms: Bone[]) {
  const bindPlace = (bone: Bone | undefined) => {
    const inverse = bone && boneInverses[bones.indexOf(bone)];
    return inverse ? new Vector3().setFromMatrixPosition(inverse.clone().invert()) : null;
  };
  const root = bindPlace(bones[0]);
  const left = bindPlace(upperArms.find(({ name }) => /(^|_)l_/i.test(name)));
  const right = bindPlace(upperArms.find(({ name }) => /(^|_)r_/i.test(name)));
  if (!root || !left || !right) return;
  const up = left.clone().add(right).multiplyScalar(0.5).sub(root).normalize();
  const back = up.clone().cross(left.clone().sub(right)).normalize();
  const shift = back.multiplyScalar(backwards).addScaledVector(up, -downwards);

  const positions = arms.getAttribute('position');
  const indices = arms.getAttribute('skinIndex');
  const weights = arms.getAttribute('skinWeight');
  const texture = arms.getAttribute('uv');
  const point = new Vector3();

  /** Change of the texture coordinates along half an upper arm. */
  function textureAlong(shoulder: Vector3, along: Vector3, own: number): Vector2 {
    const [upper, lower] = [new Vector3(), new Vector3()];
    for (let vertex = 0; vertex < positions.count; vertex += 1) {
      if (indices.getX(vertex) !== own) continue;
      point.fromBufferAttribute(positions, vertex).sub(shoulder);
      const share = point.dot(along) / along.lengthSq();
      if (share < 0 || share > 1) continue;
      const end = share < 0.5 ? upper : lower;
      end.add(point.set(texture.getX(vertex), texture.getY(vertex), 1));
    }
    return new Vector2(lower.x / lower.z - upper.x / upper.z, lower.y / lower.z - upper.y / upper.z);
  }

  for (const upperArm of upperArms) {
    const shoulder = bindPlace(upperArm);
    const elbow = bindPlace(upperArm.children.find(isBone));
    const body = isBone(upperArm.parent) ? bones.indexOf(upperArm.parent) : -1;
    if (!shoulder || !elbow || body < 0) continue;
    const along = elbow.sub(shoulder);
    const own = bones.indexOf(upperArm);
    // The drawn-out part repeats the sleeve's pattern up to the cuff; otherwise stripes would be smeared.
    const pattern = textureAlong(shoulder, along, own).multiplyScalar(3);
    for (let vertex = 0; vertex < positions.count; vertex += 1) {
      if (indices.getX(vertex) !== own || weights.getX(vertex) < 0.5) continue;
      point.fromBufferAttribute(positions, vertex);
      if (point.clone().sub(shoulder).dot(along) > 0) continue;
      point.add(shift);
      positions.setXYZ(vertex, point.x, point.y, point.z);
      texture.setXY(vertex, texture.getX(vertex) + pattern.x, texture.getY(vertex) + pattern.y);
      indices.setXYZW(vertex, body, 0, 0, 0);
      weights.setXYZW(vertex, 1, 0, 0, 0);
    }
  }
}
