/*
 * Kills or withholds the child behind `createPictureProcess` and checks that a later `ask` forks a
 * new one. At most the answer in hand is lost: it becomes null instead of a rejected promise.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import { expect, test, vi } from 'vitest';
import { createPictureProcess } from './pictureProcess.ts';

// With `spy`, the real `fork` still runs and its calls are recorded, so real pictures are
// measured.
vi.mock('node:child_process', { spy: true });

test('after a failure to start the process, as without free memory, the next picture is measured', async () => {
  const pictures = createPictureProcess('measure');
  const face = fileURLToPath(new URL('../seed/faces/face-01.jpg', import.meta.url));
  vi.mocked(fork).mockImplementationOnce(() => {
    throw new Error('spawn ENOMEM');
  });
  const log = vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  expect(await pictures.ask('sara', face)).toBeNull();
  expect(log).toHaveBeenCalledOnce();
  expect(await pictures.ask('sara', face)).toBe('fits');
  pictures.close();
});

test('after the idle process was ended, as by a system without free memory, the next picture is measured', async () => {
  const pictures = createPictureProcess('measure');
  const face = fileURLToPath(new URL('../seed/faces/face-01.jpg', import.meta.url));
  expect(await pictures.ask('sara', face)).toBe('fits');
  const child = vi.mocked(fork).mock.results.at(-1)?.value;
  child.kill('SIGKILL');
  // Once the exit is seen, the next `ask` finds the child disconnected and replaces it before
  // sending.
  await once(child, 'exit');
  expect(await pictures.ask('sara', face)).toBe('fits');
  pictures.close();
});
