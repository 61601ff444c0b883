/*
 * Checks, with the audio modules mocked, when the walking clip passes a landing and which footstep
 * sound follows the last one. A range excludes its start and includes its end, so a landing is not
 * counted twice in a row.
 */
import { expect, test, vi } from 'vitest';
import { playCachedGameAudio } from '#core/audio/gameAudio.ts';
import { crossedStepPhase, playFootstep } from './footsteps.ts';

vi.mock('#core/audio/gameAudio.ts', () => ({ playCachedGameAudio: vi.fn() }));
vi.mock('#core/audio/volume.ts', () => ({ getEffectiveSoundVolume: () => 1 }));
// playFootstep reads document.hidden and stays silent on a hidden page.
vi.stubGlobal('document', { hidden: false });

// The feet land at 1 and 17 in a clip of this length.
const length = 32;

test.each([
  [0.5, 1, true],
  [1, 2, false],
  [16, 18, true],
  [18, 31, false],
  [31, 0.5, false],
  [31, 1.5, true],
  [16, 0.2, true],
])('a clip that goes from %d to %d passes a step: %s', (previous, current, isStep) => {
  expect(crossedStepPhase(previous, current, length)).toBe(isStep);
});

test('every step sounds different from the last one, and distant ones are silent', () => {
  let last = playFootstep(0, -1);
  for (let step = 0; step < 50; step += 1) {
    const next = playFootstep(3, last);
    expect([0, 1, 2]).toContain(next);
    expect(next).not.toBe(last);
    last = next;
  }
  // One play at distance 0 and 50 at distance 3. At distance 9 the volume factor is 1 - 9 / 9 = 0.
  const played = vi.mocked(playCachedGameAudio).mock.calls.length;
  expect(played).toBe(51);
  expect(playFootstep(9, last)).toBe(last);
  expect(playCachedGameAudio).toHaveBeenCalledTimes(played);
});
