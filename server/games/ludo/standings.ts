import { countLudoTokensHome, type LudoPlayer } from '#rules/ludo/ludo.ts';

/** Total steps; leaving the base counts as one. */
const stepsOf = ({ tokens }: LudoPlayer) => tokens.reduce((sum, { progress }) => sum + progress + 1, 0);

/** Sort order: more tokens at home first, then more steps. */
const compare = (a: LudoPlayer, b: LudoPlayer) =>
  countLudoTokensHome(b) - countLudoTokensHome(a) || stepsOf(b) - stepsOf(a);

/** The leading players (several if tied) and the others, best first. */
export function rankLudoPlayers(players: readonly LudoPlayer[]) {
  const ranked = [...players].sort(compare);
  const [first] = ranked;
  const leaders = ranked.filter((player) => first && compare(first, player) === 0);
  const idsOf = (group: LudoPlayer[]) => group.map(({ id }) => id);
  return { leaders: idsOf(leaders), others: idsOf(ranked.slice(leaders.length)) };
}
