// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { SoundHandle } from '#media/soundPlayback.ts';
import { footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';
import type { TurnAudioInput } from './turnAudio.ts';

/**
 * `volume` follows later changes, so it is the current level and not the one at the start.
 */
interface Played {
  sound: string;
  at: number;
  volume: number;
  isPlaying: boolean;
}

let played: Played[];
let settings: typeof import('#core/settings/store.ts').settingsStore;
let cues: typeof import('./cues.ts');
let nearMiss: typeof import('./nearMiss.ts');
let shot: typeof import('./shotSounds.ts');
let turn: typeof import('./turnAudio.ts');

/** Length of the sounds that end by themselves. */
const lengthMs = 4000;

/**
 * Stands in for the real player and records what would be heard.
 */
function play(sound: string, volume: number, loop = false): SoundHandle | null {
  // Silence is not recorded and yields no handle.
  if (volume <= 0.001) return null;
  const entry = { sound, at: performance.now(), volume, isPlaying: true };
  played.push(entry);
  const end = () => {
    entry.isPlaying = false;
  };
  if (!loop) setTimeout(end, lengthMs);
  return {
    element: null,
    position: () => 0,
    stop: end,
    // A loop never reports an end. Otherwise the callback comes even after `stop`, so the code
    // under test must cope with a late one.
    onEnded: (callback) => void (loop || setTimeout(callback, lengthMs)),
    setVolume: (next) => {
      entry.volume = next;
    },
  };
}

beforeEach(async () => {
  played = [];
  vi.useFakeTimers({ now: 1_000_000 });
  // Picks the first file of each sound and the shortest wait before a chant.
  vi.spyOn(Math, 'random').mockReturnValue(0);
  // Cooldowns and crowd state live in module variables, so each test needs fresh modules. The mock
  // has to be registered before they are imported.
  vi.resetModules();
  vi.doMock('../media.ts', () => ({
    // Shortens `./download/Audio/sfx_ball_kick.mp3` to `ball_kick`, the name that the tests
    // compare.
    footballAsset: (path: string) => path.replace(/.*sfx_(\w+)\.mp3/, '$1'),
    getFootballAudioContext: () => null,
    playFootballSound: play,
  }));
  // Imported after the reset, so that it is the same store that the sound modules read.
  settings = (await import('#core/settings/store.ts')).settingsStore;
  settings.getState().setSoundVolume(100);
  [cues, nearMiss, shot, turn] = await Promise.all([
    import('./cues.ts'),
    import('./nearMiss.ts'),
    import('./shotSounds.ts'),
    import('./turnAudio.ts'),
  ]);
});
afterEach(() => {
  hidePage(false);
  turn.resetFootballAudio();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const pass = (ms: number) => vi.advanceTimersByTime(ms);
const names = () => played.map(({ sound }) => sound);
/**
 * Sounds faded to zero do not count, even if they have not been stopped.
 */
const heard = () =>
  played.filter(({ isPlaying, volume }) => isPlaying && volume > 0).map(({ sound }) => sound);

function hidePage(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

/**
 * Turn times reach the code through `nowMs`, so `turnAt` and `pass` move independently of each
 * other.
 */
const start = 1_000_000;
/** The viewer's turn of 20 seconds, `elapsed` milliseconds after its start. */
const turnAt = (elapsed: number, changes: Partial<TurnAudioInput> = {}): TurnAudioInput => ({
  status: 'playing',
  currentUserId: 'me',
  currentTurnUserId: 'me',
  turnStartedAt: new Date(start).toISOString(),
  turnDurationSeconds: 20,
  matchWinnerUserId: null,
  nowMs: start + elapsed,
  ...changes,
});

describe('cues', () => {
  // Kicks at 0, 100 and 130 ms: the second falls within the cooldown of 120, the third does not.
  it('are not repeated too soon', () => {
    cues.playFootballCue('ballKick');
    pass(100);
    cues.playFootballCue('ballKick');
    pass(30);
    cues.playFootballCue('ballKick');
    expect(names()).toEqual(['ball_kick', 'ball_kick']);
  });

  // The silent first call must not start the cooldown of 900 ms. The second gives 0.5 * 0.9 =
  // 0.45.
  it('are heard at once after the sound has been switched on', () => {
    settings.getState().setSoundVolume(0);
    shot.playGoalSound();
    settings.getState().setSoundVolume(50);
    shot.playGoalSound();
    expect(played).toMatchObject([{ sound: 'goal', volume: 0.45 }]);
  });

  it('of impacts get louder with the force', () => {
    const impact = (kind: 'post' | 'bounce', force: number) => ({
      kind,
      impact: force,
      x: 0,
      y: 0,
      nx: 1,
      ny: 0,
    });
    shot.playFootballImpactSounds([impact('post', 100), impact('post', 800), impact('bounce', 100)]);
    const [post, edge] = played;
    expect(names()).toEqual(['ballHitsPost', 'pucks_hit_edge']);
    // The gains alone make the post only 0.8 / 0.55, about 1.5 times as loud; the rest has to come
    // from the force.
    expect(post!.volume).toBeGreaterThan(6 * edge!.volume);
  });
});

describe('a turn', () => {
  // The clock has to start between 7.1 and 6.9 seconds before the end of the turn.
  it('is announced and counted down once, until the shot', () => {
    turn.updateFootballTurnAudio(turnAt(0));
    turn.updateFootballTurnAudio(turnAt(12_900));
    expect(names()).not.toContain('clock');
    turn.updateFootballTurnAudio(turnAt(13_100));
    expect(heard()).toContain('clock');
    shot.playShotKickSound();
    // Less than `lengthMs`, so the clock has not simply run out: the kick must have silenced it,
    // and the next update must not start it again.
    pass(600);
    turn.updateFootballTurnAudio(turnAt(15_000));
    expect(heard()).not.toContain('clock');
    expect(names().filter((name) => name === 'your_turn')).toHaveLength(1);
  });

  it.each([
    ['of the opponent', turnAt(15_000, { currentTurnUserId: 'other' })],
    ['that has not begun', turnAt(-500)],
  ])('%s is silent', (_which, input) => {
    turn.updateFootballTurnAudio(input);
    expect(names()).toEqual(['crowd_loop']);
  });

  // The second update repeats the finished state and must not play the winner's sound again.
  it.each([
    ['me', ['wins']],
    ['other', []],
  ])('won by %s ends the match with %j', (matchWinnerUserId, expected) => {
    turn.updateFootballTurnAudio(turnAt(1000, { status: 'finished', matchWinnerUserId }));
    turn.updateFootballTurnAudio(turnAt(1250, { status: 'finished', matchWinnerUserId }));
    pass(1000);
    expect(names()).toEqual(expected);
  });
});

describe('the crowd', () => {
  it('murmurs, chants and falls silent with the match', () => {
    turn.updateFootballTurnAudio(turnAt(0));
    // Longer than the fade-in of 500 ms, so the bed has reached its full 0.35.
    pass(600);
    expect(played[0]).toMatchObject({ sound: 'crowd_loop', volume: 0.35 });
    // Now 4100 ms have passed, just after the earliest first chant at 4000.
    pass(3500);
    expect(heard()).toEqual(['crowd_loop', 'crowd_chants_1']);
    turn.updateFootballTurnAudio(turnAt(5000, { status: 'finished' }));
    // The fade-out takes 1000 ms. The chant would have lasted until 8000 ms, so it has to be
    // stopped.
    pass(1100);
    expect(heard()).toEqual([]);
  });

  it('and the clock are silent on a hidden page; only the crowd returns', () => {
    turn.updateFootballTurnAudio(turnAt(14_000));
    pass(600);
    hidePage(true);
    turn.updateFootballTurnAudio(turnAt(15_000));
    // The announcement of the turn may play to its end; it is over after the next wait.
    expect(heard().filter((name) => name !== 'your_turn')).toEqual([]);
    pass(60_000);
    expect(heard()).toEqual([]);
    hidePage(false);
    turn.updateFootballTurnAudio(turnAt(16_000));
    // The earliest chant after a return comes at 1500 ms. The clock stays silent although the turn
    // is in its last seconds.
    pass(1600);
    expect(heard()).toEqual(['crowd_loop', 'crowd_chants_1']);
  });
});

describe('near misses', () => {
  const middle = footballPitchWidth / 2;

  /** The ball flies from its own half to `nearest` units before the goal at the top, and back. */
  function fly(nearest: number, x: number, impact: string[] = [], scored = false) {
    const tracker = nearMiss.createNearMissTracker('home');
    for (let y = 200; y > nearest; y -= 5)
      nearMiss.trackNearMiss(tracker, { x, y, vx: 0, vy: -300 }, [], false);
    nearMiss.trackNearMiss(tracker, { x, y: nearest, vx: 0, vy: -300 }, impact, scored);
    // Taken before the shot is resolved, because resolving ends the tension.
    const heardBefore = heard();
    nearMiss.resolveNearMiss(tracker, scored);
    return heardBefore;
  }

  // The columns after the name are the nearest distance, x, the impacts there, the tension heard
  // before the shot is resolved, and whether a sigh follows. At 55 units there is tension but no
  // sigh; the corner is near the goal line but too far to the side for either.
  it.each([
    ['past the goal line by a hair', 11, middle, [], ['almostGoal_excitement_1'], true],
    ['against the post', 14, middle - 55, ['post'], [], true],
    ['beside the goal', 10, middle - 80, ['bounce'], [], true],
    ['half-way into the near zone', 55, middle, [], ['almostGoal_excitement_1'], false],
    ['far from the goal', 150, middle, [], [], false],
    ['into the corner', 30, 40, [], [], false],
  ])('%s', (_where, nearest, x, impact, tension, isDisappointing) => {
    const before = fly(nearest, x, impact).filter((name) => name.includes('excitement'));
    expect(before).toEqual(tension);
    pass(400);
    expect(heard()).toEqual(isDisappointing ? ['almostGoal_disappointment_1'] : []);
  });

  // The ball ends 11 units behind the line and counts as scored, so only the goal is heard.
  it('a goal ends the tension without a sigh', () => {
    fly(-11, middle, [], true);
    shot.playGoalSound();
    expect(heard()).toEqual(['goal']);
  });

  // The same distance of 20 units is tried at both ends; only the bottom one may raise tension.
  it('the bottom goal is the one that "away" attacks', () => {
    const tracker = nearMiss.createNearMissTracker('away');
    nearMiss.trackNearMiss(tracker, { x: middle, y: 20, vx: 0, vy: -300 }, [], false);
    expect(heard()).toEqual([]);
    nearMiss.trackNearMiss(tracker, { x: middle, y: footballPitchHeight - 20, vx: 0, vy: 300 }, [], false);
    expect(heard()).toEqual(['almostGoal_excitement_1']);
  });
});
