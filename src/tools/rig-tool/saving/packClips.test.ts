/*
 * Exports two animated boxes with three's exporter, packs the clips, then loads both files and
 * compares them. The packed file must be more than a fifth smaller, with the same vertices and key
 * times and with track values that differ by less than 0.0001.
 */
import {
  AnimationClip,
  BoxGeometry,
  Mesh,
  Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  VectorKeyframeTrack,
} from 'three';
import { GLTFExporter } from 'three/addons/exporters/GLTFExporter.js';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { packClips } from './packClips.ts';

beforeAll(() => {
  // The exporter reads its own result with the browser's class.
  vi.stubGlobal(
    'FileReader',
    class {
      result: ArrayBuffer | null = null;
      onloadend = () => {};
      /**
       * The result has to be set before onloadend is called, because the exporter reads it in that
       * callback.
       */
      async readAsArrayBuffer(blob: Blob) {
        this.result = await blob.arrayBuffer();
        this.onloadend();
      }
    },
  );
});
afterAll(() => {
  vi.unstubAllGlobals();
});

test('packed clips are smaller and move the same nodes in the same way', async () => {
  const root = new Object3D();
  // All four tracks use these 60 keys, 1/30 second apart, so their times can be merged into one
  // accessor.
  const times = Array.from({ length: 60 }, (_, i) => i / 30);
  // Sine and cosine of the same number form a unit quaternion, so its parts stay between -1 and 1,
  // as the 16-bit form needs.
  const turns = times.flatMap((time) => new Quaternion().set(Math.sin(time), 0, 0, Math.cos(time)).toArray());
  const tracks = ['arm', 'leg'].flatMap((name, i) => {
    // Widths of 1 and 2 give the boxes different vertices, so accessors that were mixed up would
    // show.
    const node = Object.assign(new Mesh(new BoxGeometry(i + 1)), { name });
    root.add(node);
    const places = times.flatMap((time) => [time * 5, i, 0]);
    return [
      new QuaternionKeyframeTrack(`${name}.quaternion`, times, turns),
      new VectorKeyframeTrack(`${name}.position`, times, places),
    ];
  });
  const clips = [new AnimationClip('wave', 59 / 30, tracks)];
  const whole = (await new GLTFExporter().parseAsync(root, {
    binary: true,
    animations: clips,
  })) as ArrayBuffer;
  const packed = packClips(whole);
  expect(packed.byteLength).toBeLessThan(whole.byteLength * 0.8);

  const before = await new GLTFLoader().parseAsync(whole, '');
  const after = await new GLTFLoader().parseAsync(packed, '');
  for (const name of ['arm', 'leg']) {
    const [own, other] = [before, after].map(({ scene }) => scene.getObjectByName(name) as Mesh);
    expect(other!.geometry.getAttribute('position').array).toEqual(
      own!.geometry.getAttribute('position').array,
    );
  }
  for (const [i, track] of before.animations[0]!.tracks.entries()) {
    const other = after.animations[0]!.tracks[i]!;
    expect([other.name, [...other.times]]).toEqual([track.name, [...track.times]]);
    const farthest = Math.max(...track.values.map((value, place) => Math.abs(value - other.values[place]!)));
    // Rounding to steps of 1/32767 moves a rotation value by about 0.000015 at most, well below
    // this limit.
    expect(farthest).toBeLessThan(0.0001);
  }
});
