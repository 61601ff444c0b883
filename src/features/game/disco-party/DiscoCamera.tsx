import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { PerspectiveCamera } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { CameraDirector } from './cameraDirector.ts';
import { hasBackRow } from './dancerPlaces.ts';
import { readDiscoMusicLevels } from './music.ts';
import { viewRow } from './rowView.ts';

interface DiscoCameraProps {
  dancerCount: number;
  /** Place of the viewer's dancer from left to right; 0 for a spectator. */
  ownX: number;
}

/** Films the dancers. */
export function DiscoCamera({ dancerCount, ownX }: DiscoCameraProps) {
  const [director] = useState(() => new CameraDirector());
  // The back row and a crowd are shown further down, as the players' badges are above them.
  const room = hasBackRow(dancerCount) ? 0.1 : 0;

  useFrame(({ camera }, seconds) => {
    if (!(camera instanceof PerspectiveCamera)) return;
    director.step(seconds, performance.now() / 1000, readDiscoMusicLevels().hit);
    const { fov, look, position } = director;
    const { aside, away } = viewRow(director, camera.aspect, dancerCount, ownX);
    camera.position.copy(position).sub(look).multiplyScalar(away).add(look);
    camera.position.x += aside;
    camera.position.y += away - 1;
    camera.lookAt(look.x + aside, look.y + room + 1.1 * (away - 1), look.z);
    camera.fov = fov;
    camera.updateProjectionMatrix();
  }, frameOrder.camera);

  return null;
}
