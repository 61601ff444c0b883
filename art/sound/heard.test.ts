import { spawnSync } from 'node:child_process';
import { expect, it } from 'vitest';
import { mediaSources } from '../../scripts/media/mediaSources.ts';
import { faultsOf, heardFiles } from './heard.ts';
import { decode } from './measure.ts';

const canDecode = spawnSync('ffmpeg', ['-version']).status === 0;

it('every sound of the client has its limits', () => {
  const sounds = mediaSources().filter((file) => /\.(mp3|wav)$/.test(file));
  expect([...heardFiles].sort()).toEqual(sounds.sort());
});

it.skipIf(!canDecode).each(heardFiles)('%s is heard, also on a phone, and joins its own start', (file) => {
  expect(faultsOf(file, decode(file))).toEqual([]);
});
