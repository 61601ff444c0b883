import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { MathUtils, PerspectiveCamera } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { CameraDirector } from './cameraDirector.ts';
import { frontRowReach } from './dancerPlaces.ts';
import { readDiscoMusicLevels } from './music.ts';

/** A dancer with arms stretched out, from his middle. */
const dancerReach = 0.35;
/** Further away names could not be read; the camera then shows one end of the row after the other. */
const farthest = 1.45;

/** Films the dancers. Steps back where a narrow screen would cut off the ends of a long row. */
export function DiscoCamera({ dancerCount }: { dancerCount: number }) {
  const [director] = useState(() => new CameraDirector());
  // The back row and a crowd are shown further down, as the players' badges are above them.
  const room = dancerCount > 2 ? 0.2 : 0;
  const reach = frontRowReach(dancerCount) + dancerReach;

  useFrame(({ camera }, seconds) => {
    if (!(camera instanceof PerspectiveCamera)) return;
    director.step(seconds, performance.now() / 1000, readDiscoMusicLevels().hit);
    const { fov, look, position } = director;
    const seen = position.distanceTo(look) * Math.tan((fov * Math.PI) / 360) * camera.aspect;
    const away = MathUtils.clamp(reach / seen, 1, farthest);
    const aside = Math.max(0, reach - seen * away) * MathUtils.clamp(look.x / 0.2, -1, 1);
    camera.position.copy(position).sub(look).multiplyScalar(away).add(look);
    camera.position.x += aside;
    camera.position.y += away - 1;
    camera.lookAt(look.x + aside, look.y + room + 1.1 * (away - 1), look.z);
    camera.fov = fov;
    camera.updateProjectionMatrix();
  }, frameOrder.camera);

  return null;
}
