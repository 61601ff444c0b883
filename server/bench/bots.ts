// How often a simple scripted beginner wins against the bots of each level, a draw as half a victory, and how long the
// matches last: node --import ./server/runTypeScript.mjs server/bench/bots.ts [matches] [game]
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { billiards } from '../games/billiards/billiards.ts';
import { chess } from '../games/chess/chess.ts';
import { colorFloor } from '../games/color-floor/colorFloor.ts';
import { football } from '../games/football/football.ts';
import { hokm } from '../games/hokm/hokm.ts';
import { hotPotato } from '../games/hot-potato/hotPotato.ts';
import { laserRunner } from '../games/laser-runner/laserRunner.ts';
import { ludo } from '../games/ludo/ludo.ts';
import type { GameModule, MatchEnding } from '../games/module.ts';
import { quoridor } from '../games/quoridor/quoridor.ts';
import { botPlayer, playMatch, type SelfPlayer } from '../games/selfPlay.ts';
import { tableArena } from '../games/table-arena/tableArena.ts';
import { ticTacToe } from '../games/tic-tac-toe/ticTacToe.ts';
import { volleyball } from '../games/volleyball/volleyball.ts';
import type { World } from '../realtime/game.ts';
import { billiardsBeginner } from './beginners/billiards.ts';
import { chessBeginner } from './beginners/chess.ts';
import { colorFloorBeginner } from './beginners/colorFloor.ts';
import { footballBeginner } from './beginners/football.ts';
import { hokmBeginner } from './beginners/hokm.ts';
import { hotPotatoBeginner } from './beginners/hotPotato.ts';
import { laserRunnerBeginner } from './beginners/laserRunner.ts';
import { ludoBeginner } from './beginners/ludo.ts';
import { quoridorBeginner } from './beginners/quoridor.ts';
import { tableArenaBeginner } from './beginners/tableArena.ts';
import { ticTacToeBeginner } from './beginners/ticTacToe.ts';
import { volleyballBeginner } from './beginners/volleyball.ts';
import { type LiveGame, type LivePlayer, liveBot, playLive } from './playLive.ts';

/** One match against bots of this level, in which the beginner has the first or the second seat. */
type Play = (seed: number, seat: number, level: BotDifficulty) => { ending: MatchEnding; minutes: number };

/**
 * Puts the beginner at index `seat` and moves the bots from there on one place up: seat 1 among
 * three bots gives bot, beginner, bot, bot.
 */
const takeSeat = <Player>(seat: number, beginner: Player, bots: Player[]): Player[] => [
  ...bots.slice(0, seat),
  beginner,
  ...bots.slice(seat),
];

/**
 * Adapts a turn-based module to Play. One beginner object serves all matches and levels of its
 * game, so it must keep nothing between matches, while the bots are made anew for each.
 */
const turns =
  <State extends GameState>(
    module: GameModule<State>,
    beginner: SelfPlayer<State>,
    opponentCount = 1,
  ): Play =>
  (seed, seat, level) => {
    const bots = Array.from({ length: opponentCount }, () => botPlayer(module, level));
    return playMatch(module, seed, takeSeat(seat, beginner, bots));
  };

/**
 * Adapts a simulated game to Play, with one bot as the opponent. The beginner is created anew for
 * each match from that match's random source, because it may keep state: volleyballBeginner would
 * otherwise carry its last course and error into the next match.
 */
const live =
  <Simulation extends World>(
    game: LiveGame<Simulation>,
    createBeginner: (random: Random) => LivePlayer<Simulation>,
  ): Play =>
  (seed, seat, level) =>
    playLive(game, seed, (random) => takeSeat(seat, createBeginner(random), [liveBot(level)]));

/**
 * The keys are what the second argument is compared with, and the labels of the printed rows.
 */
const games: Record<string, Play> = {
  chess: turns(chess, chessBeginner),
  quoridor: turns(quoridor, quoridorBeginner),
  tic_tac_toe: turns(ticTacToe, ticTacToeBeginner),
  football: turns(football, footballBeginner),
  billiards: turns(billiards, billiardsBeginner),
  volleyball: live(volleyball, volleyballBeginner),
  // With a partner of the same level as the opponents.
  hokm_pasoor: turns(hokm, hokmBeginner, 3),
  ludo: turns(ludo, ludoBeginner),
  table_arena: turns(tableArena, tableArenaBeginner),
  hot_potato: turns(hotPotato, hotPotatoBeginner),
  color_floor: live(colorFloor, colorFloorBeginner),
  laser_runner: live(laserRunner, laserRunnerBeginner),
};

function scoreOf({ losers, winners }: MatchEnding, userId: UserId): number {
  // Whoever is neither winner nor loser had a draw.
  if (!winners.includes(userId)) return losers.includes(userId) ? 0 : 0.5;
  // An ending that names winners but no losers is a draw as well, so a place among the winners is
  // then worth only half.
  return losers.length > 0 ? 1 : 0.5;
}

const [matches = '40', wanted] = process.argv.slice(2);
const levels: BotDifficulty[] = ['easy', 'medium', 'hard'];
/**
 * Sorts its argument in place, so pass it a fresh array, as the loop below does. Of an even number
 * it takes the upper middle: of 40 values the one at index 20.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

for (const [game, play] of Object.entries(games)) {
  if (wanted && wanted !== game) continue;
  const cells = levels.map((level) => {
    // Each seed twice, so that both seats have the same luck.
    const results = Array.from({ length: Number(matches) }, (_, index) => {
      // Matches 6 and 7 both get seed 3, one with seat 0 and the other with seat 1. An odd number
      // of matches leaves the last seed with seat 0 only.
      const { ending, minutes } = play(Math.floor(index / 2), index % 2, level);
      // The ending names players by id: the beginner is looked up as 'ann' in seat 0 and as 'bob'
      // in seat 1, also at hokm's table of four.
      return { minutes, score: scoreOf(ending, index % 2 === 0 ? 'ann' : 'bob') };
    });
    // 30 wins, 4 draws and 6 losses give 32 / 40, printed as 80 %.
    const share = results.reduce((sum, { score }) => sum + score, 0) / results.length;
    const minutes = median(results.map((result) => result.minutes));
    return `${level} ${Math.round(100 * share)} % (${minutes.toFixed(1)} min)`;
  });
  console.log(`${game}: ${cells.join(', ')}`);
}
