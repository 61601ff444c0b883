/** Every sound of the project: its path and the function that makes it. The extension determines the format. */
import {
  ballTap,
  beep,
  discs,
  dryClick,
  explosion,
  gunshot,
  kick,
  load,
  step,
  whoosh,
} from './effects/action.ts';
import {
  ballOnHands,
  ballOnSand,
  bodyFall,
  bodyHit,
  gunLaid,
  gunLifted,
  sandJump,
  sandStep,
  tileFall,
  tileRattle,
} from './effects/arena.ts';
import { ballsMeet, cuePull, cueStrike, pocket, rail, rolling } from './effects/billiards.ts';
import { checkmate, invalidAction, pawnJump, pawnStep, wallPickup, wallPlacement } from './effects/board.ts';
import { countdown } from './effects/clock.ts';
import { murmur } from './effects/crowd.ts';
import { bright, castleUpgrade, falling, fanfare, playerLeft, yourTurn } from './effects/cues.ts';
import { boards, chant, excitement, post, roar, sigh, whistleEnd, whistleStart } from './effects/stadium.ts';
import { capture, cardSlide, click, dice, fourCards, move } from './effects/table.ts';
import { tokenCapture, tokenEntry, tokenHome, tokenStep } from './effects/tokens.ts';
import { appTheme } from './music/app-theme.ts';
import { beach } from './music/beach.ts';
import { billiardLounge } from './music/billiard-lounge.ts';
import { cardEvening } from './music/card-evening.ts';
import { danceFloor } from './music/dance-floor.ts';
import { darkRoom } from './music/dark-room.ts';
import { forgottenMemories } from './music/forgotten-memories.ts';
import { sweetSerene } from './music/sweet-serene.ts';
import { tenseTable } from './music/tense-table.ts';
import type { Score } from './synth/score.ts';
import type { Wave } from './synth/wave.ts';

const game = (path: string) => `src/features/game/${path.replace('/', '/download/')}`;

/** A piece may have several paths: every game has its own files. */
export const music: { make: () => Score; to: string[] }[] = [
  { make: appTheme, to: ['src/assets/sound/app-theme.mp3'] },
  {
    make: forgottenMemories,
    to: [game('chess/audio/forgotten-memories.mp3'), game('quoridor/audio/forgotten-memories.mp3')],
  },
  { make: sweetSerene, to: [game('ludo/audio/sweet-serene.mp3')] },
  { make: cardEvening, to: [game('hokm-pasoor/Audio/music-background.mp3')] },
  { make: billiardLounge, to: [game('billiards/audio/music-background.mp3')] },
  { make: danceFloor, to: [game('disco-party/audio/music-background.mp3')] },
  { make: tenseTable, to: [game('hot-potato/audio/music-background.mp3')] },
  { make: darkRoom, to: [game('table-arena/audio/music-background.mp3')] },
  { make: beach, to: [game('volleyball/audio/music-background.mp3')] },
];

export const effects: Record<string, Record<string, () => Wave>> = {
  'src/assets/sound': {
    'click.wav': click,
    'player-left.mp3': playerLeft,
    'castle-upgrade.mp3': castleUpgrade,
  },
  [game('chess/audio')]: {
    'chess-move.wav': move,
    'chess-capture.wav': capture,
    'chess-checkmate.wav': checkmate,
  },
  [game('quoridor/audio')]: {
    'pawn-step-a.wav': () => pawnStep('a', 410),
    'pawn-step-b.wav': () => pawnStep('b', 455),
    'pawn-jump.wav': pawnJump,
    'wall-pickup.wav': wallPickup,
    'wall-placement.wav': wallPlacement,
    'invalid-action.wav': invalidAction,
    'your-turn.wav': yourTurn,
  },
  [game('ludo/audio')]: {
    'dice-roll.wav': dice,
    'dice-six.wav': bright,
    'token-step-a.wav': () => tokenStep('token', 560),
    'token-step-b.wav': () => tokenStep('token-c', 625),
    'token-entry.wav': tokenEntry,
    'token-capture.wav': tokenCapture,
    'token-home.wav': tokenHome,
    'match-win.wav': fanfare,
    'match-loss.wav': falling,
  },
  [game('hokm-pasoor/Audio')]: {
    'carddeal.mp3': cardSlide,
    'topoint4.mp3': fourCards,
    'topoint.mp3': bright,
    'ding.mp3': yourTurn,
    'win.mp3': fanfare,
    'lost.mp3': falling,
  },
  [game('football/Audio')]: {
    'sfx_pucks_colliding_1.mp3': () => discs(),
    'sfx_pucks_colliding_2.mp3': () => discs('disc-2', 0.92),
    'sfx_pucks_colliding_3.mp3': () => discs('disc-3', 1.09),
    'sfx_ball_hits_stuff_1.mp3': () => ballTap('ball-1', 410),
    'sfx_ball_hits_stuff_2.mp3': () => ballTap('ball-2', 455),
    'sfx_ball_hits_stuff_3.mp3': () => ballTap('ball-3', 375),
    'sfx_ball_kick.mp3': kick,
    'sfx_pucks_hit_edge.mp3': boards,
    'sfx_ballHitsPost.mp3': post,
    'sfx_goal.mp3': roar,
    'sfx_almostGoal_disappointment_1.mp3': () => sigh(),
    'sfx_almostGoal_disappointment_2.mp3': () => sigh('sigh-2', 172),
    'sfx_almostGoal_disappointment_3.mp3': () => sigh('sigh-3', 208),
    'sfx_almostGoal_excitement_1.mp3': () => excitement('hope-1', 205),
    'sfx_almostGoal_excitement_2.mp3': () => excitement('hope-2', 228),
    'sfx_crowd_loop.mp3': () => murmur(15),
    'sfx_crowd_chants_1.mp3': () =>
      chant('claps', 0.44, 196, [
        { at: 0, clap: true },
        { at: 1, clap: true },
        { at: 2, clap: true },
        { at: 2.5, clap: true },
        { at: 3, clap: true },
        { at: 4, clap: true },
        { at: 4.5, clap: true },
        { at: 5, clap: true },
        { at: 5.5, clap: true },
        { at: 6, hold: 1.4, clap: true },
      ]),
    'sfx_crowd_chants_2.mp3': () =>
      chant('song', 0.46, 196, [
        { at: 0, hold: 1, up: 0, clap: true },
        { at: 1, hold: 1, up: 2 },
        { at: 2, hold: 1, up: 4, clap: true },
        { at: 3, hold: 1, up: 0 },
        { at: 4, hold: 1, up: 5, clap: true },
        { at: 5, hold: 1, up: 4 },
        { at: 6, hold: 2, up: 2, clap: true },
        { at: 8, hold: 2, up: 0, clap: true },
      ]),
    'sfx_crowd_chants_3.mp3': () =>
      chant('answer', 0.42, 220, [
        { at: 0, hold: 1.6, up: 3 },
        { at: 2, clap: true },
        { at: 3, clap: true },
        { at: 4, hold: 1.6, up: 0 },
        { at: 6, clap: true },
        { at: 7, clap: true },
        { at: 8, hold: 0.8, up: 3, clap: true },
        { at: 9, hold: 0.8, up: 2, clap: true },
        { at: 10, hold: 1.8, up: 0, clap: true },
      ]),
    'sfx_clock.mp3': countdown,
    'sfx_whistle_start_game.mp3': whistleStart,
    'sfx_whistle_end_game.mp3': whistleEnd,
    'sfx_wins.mp3': fanfare,
    'sfx_your_turn.mp3': yourTurn,
    'whistle.wav': whistleStart,
  },
  [game('billiards/audio')]: {
    'strike.wav': cueStrike,
    'ball.wav': ballsMeet,
    'rail.wav': rail,
    'pocket.wav': pocket,
    'turn.wav': yourTurn,
    'pull.wav': cuePull,
    'rolling.wav': rolling,
  },
  [game('arena-3d/audio')]: {
    'footstep-01.wav': () => step('left'),
    'footstep-02.wav': () => step('right2'),
    'footstep-03.wav': () => step('third'),
  },
  [game('color-floor/audio')]: {
    'tile-rattle.wav': tileRattle,
    'tile-fall.wav': tileFall,
  },
  [game('hot-potato/audio')]: {
    'beep.mp3': beep,
    'Throw.mp3': whoosh,
    'booms.mp3': explosion,
  },
  [game('table-arena/audio')]: {
    'fire-revolver.wav': gunshot,
    'blank-fire-revolver.wav': dryClick,
    'load-revolver.wav': load,
    'die-effect.wav': bodyFall,
    'hit-damage.wav': bodyHit,
    'pickup-gun.wav': gunLifted,
    'place-gun.wav': gunLaid,
  },
  [game('volleyball/audio')]: {
    ...Object.fromEntries([1, 2, 3, 4, 5, 6].map((k) => [`step-${k}.wav`, () => sandStep(`step-${k}`)])),
    'jump.wav': sandJump,
    'player-hit.wav': ballOnHands,
    'surface-hit.wav': ballOnSand,
  },
};
