import { useFrame } from '@react-three/fiber';
import { type RefObject, useRef } from 'react';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { type Landing, readLanding } from '../ballCourse.ts';
import { isShowingPoint } from '../volleyballGame.ts';

/** Where the ball comes down, in every frame; null while a point is shown. */
export function useLanding(playback: SnapshotBuffer): RefObject<Landing | null> {
  const landing = useRef<Landing | null>(null);
  useFrame(() => {
    // After late snapshots the last known course still holds.
    landing.current = isShowingPoint(playback) ? null : (readLanding(playback) ?? landing.current);
  }, frameOrder.camera);
  return landing;
}
