/** How loud a player hears each file, and what it has to keep to. */
import { expand } from '../../scripts/media/listedMedia.ts';
import { leftOnPhone, mono, seam } from './measure.ts';
import { burst } from './synth/loudness.ts';
import { peak, toDb, type Wave } from './synth/wave.ts';

/** Quietest and loudest allowed level: the loudest 100 ms in dB, at the client's gain and a new player's volumes. */
type Range = [least: number, most: number];
const event: Range = [-30, -15];
/** Touches and steps: frequent, or a part of another sound. */
const touch: Range = [-40, -24];
const background: Range = [-46, -31];

/** "steady" loops have no pause at all. */
type Loop = 'music' | 'steady';

/** `gain` is the client's, from the `sounds.ts` of the game; an impact's is that of half of all impacts in a match. */
type Row = [files: string, gain: number, range?: Range, loop?: Loop];

const game = (folder: string, rows: Row[]): Row[] =>
  rows.map(([files, ...rest]) => [
    `src/features/game/${folder.replace('/', '/download/')}/${files}`,
    ...rest,
  ]);

const rows: Row[] = [
  ['src/assets/sound/click.wav', 1, touch],
  ['src/assets/sound/{player-left,castle-upgrade}.mp3', 1],
  ['src/assets/sound/app-theme.mp3', 0.1, background, 'music'],
  ...game('chess/audio', [
    ['chess-{move,capture,checkmate}.wav', 1],
    ['forgotten-memories.mp3', 0.4, background, 'music'],
  ]),
  ...game('quoridor/audio', [
    ['{pawn-step-a,pawn-step-b,pawn-jump,wall-pickup,invalid-action,your-turn}.wav', 1],
    ['wall-placement.wav', 0.5],
    ['forgotten-memories.mp3', 0.28, background, 'music'],
  ]),
  ...game('ludo/audio', [
    ['dice-{roll,six}.wav', 1],
    ['token-{step-a,step-b,entry,capture,home}.wav', 1],
    ['match-{win,loss}.wav', 1],
    ['sweet-serene.mp3', 0.4, background, 'music'],
  ]),
  ...game('hokm-pasoor/Audio', [
    ['carddeal.mp3', 0.6],
    ['{topoint,topoint4}.mp3', 0.75],
    ['ding.mp3', 0.7],
    ['{win,lost}.mp3', 0.9],
    ['music-background.mp3', 0.35, background, 'music'],
  ]),
  ...game('football/Audio', [
    ['sfx_ball_kick.mp3', 0.75],
    ['sfx_ball_hits_stuff_{1,2,3}.mp3', 0.42 * 0.75 * 0.27, touch],
    ['sfx_pucks_hit_edge.mp3', 0.55 * 0.15, touch],
    ['sfx_ballHitsPost.mp3', 0.8 * 0.14, touch],
    // Most of this impact is synthesised by the client, so only the hardest one is measured.
    ['sfx_pucks_colliding_{1,2,3}.mp3', 0.6 * 0.7, touch],
    ['sfx_{goal,wins,whistle_start_game,whistle_end_game}.mp3', 0.9],
    ['whistle.wav', 0.9],
    ['sfx_your_turn.mp3', 0.75],
    ['sfx_clock.mp3', 0.7],
    ['sfx_almostGoal_disappointment_{1,2,3}.mp3', 0.8],
    ['sfx_almostGoal_excitement_{1,2}.mp3', 0.85],
    // Quieter than the impacts, except for the chants, which soon end.
    ['sfx_crowd_loop.mp3', 0.35, [-46, -42], 'steady'],
    ['sfx_crowd_chants_{1,2,3}.mp3', 0.55, [-42, -38]],
  ]),
  ...game('billiards/audio', [
    ['strike.wav', 0.58],
    ['ball.wav', 0.45, touch],
    ['rail.wav', 0.85],
    ['pocket.wav', 0.7],
    ['turn.wav', 0.6],
    ['pull.wav', 0.24, touch],
    ['rolling.wav', 0.34, touch, 'steady'],
    ['music-background.mp3', 0.4, background, 'music'],
  ]),
  ...game('arena-3d/audio', [['footstep-0{1,2,3}.wav', 0.85, touch]]),
  ...game('color-floor/audio', [
    ['tile-rattle.wav', 0.24],
    ['tile-fall.wav', 0.46],
  ]),
  ...game('hot-potato/audio', [
    ['beep.mp3', 0.55],
    ['Throw.mp3', 0.85],
    ['booms.mp3', 1],
    ['music-background.mp3', 0.35, background, 'music'],
  ]),
  ...game('disco-party/audio', [['music-background.mp3', 0.35, background, 'music']]),
  ...game('table-arena/audio', [
    ['{fire-revolver,die-effect}.wav', 0.9],
    ['{blank-fire-revolver,hit-damage}.wav', 0.85],
    ['{load-revolver,pickup-gun,place-gun}.wav', 0.8],
    ['music-background.mp3', 0.16, background, 'music'],
  ]),
  ...game('volleyball/audio', [
    ['step-{1,2,3,4,5,6}.wav', 0.55, touch],
    ['jump.wav', 0.65],
    ['player-hit.wav', 2.5],
    ['surface-hit.wav', 13],
    ['music-background.mp3', 0.45, background, 'music'],
  ]),
];

const heard = new Map(rows.flatMap(([files, ...row]) => expand(files).map((file) => [file, row] as const)));

export const heardFiles = [...heard.keys()];

/** A new player's volumes of sounds and music. */
const soundVolume = 0.5,
  musicVolume = 0.25;

/** Level in dB at which a player hears the file; null for a file that the client does not play. */
export function heardLevel(file: string, channels: Wave[]): number | null {
  const [gain, , loop] = heard.get(file) ?? [];
  if (!gain) return null;
  return burst(mono(channels)) + toDb(gain * (loop === 'music' ? musicVolume : soundVolume));
}

function joinFaults(channels: Wave[], loop: Loop): string[] {
  const { click, end, jump, longestRest, pause, usual } = seam(channels);
  const faults: string[] = [];
  if (jump > usual) faults.push(`a step of ${jump.toFixed(3)} at the join`);
  if (loop === 'steady') {
    if (pause > 0) faults.push(`${pause.toFixed(2)} s of silence at the join`);
    if (click > 6) faults.push(`a click of ${click.toFixed(1)} dB at the join`);
    return faults;
  }
  // Rests may be part of the music.
  if (pause > Math.max(0.25, longestRest)) faults.push(`a hole of ${pause.toFixed(2)} s at the join`);
  // Some players leave a short gap there.
  if (end > -45) faults.push(`ends at ${end.toFixed(0)} dB instead of in silence`);
  return faults;
}

/** What is wrong with one of `heardFiles`. */
export function faultsOf(file: string, channels: Wave[]): string[] {
  const [, [least, most] = event, loop] = heard.get(file) ?? [];
  const level = heardLevel(file, channels) ?? Number.NEGATIVE_INFINITY;
  const loudest = toDb(Math.max(...channels.map(peak))),
    phone = leftOnPhone(channels);
  const faults = loop ? joinFaults(channels, loop) : [];
  if (level < least) faults.push(`${level.toFixed(1)} dB are too quiet, ${least} needed`);
  if (level > most) faults.push(`${level.toFixed(1)} dB are too loud, ${most} allowed`);
  if (loudest > -1) faults.push(`peak of ${loudest.toFixed(1)} dB`);
  // Music has a bass, and its upper voices are enough.
  if (phone < (loop === 'music' ? -9 : -6.5)) faults.push(`a phone loses ${(-phone).toFixed(1)} dB of it`);
  return faults;
}
