import { countLudoTokensHome, type LudoPlayer } from '#runtime/rules/ludo/ludo.ts';

/** Steps gone; a token that has left its base has gone one. */
const stepsOf = ({ tokens }: LudoPlayer) => tokens.reduce((sum, { progress }) => sum + progress + 1, 0);

/** Above 0 when the second player is ahead: more tokens home, then more steps gone. */
const compare = (a: LudoPlayer, b: LudoPlayer) =>
  countLudoTokensHome(b) - countLudoTokensHome(a) || stepsOf(b) - stepsOf(a);

/** Who is ahead, several players when they are level, and the others, the best first. */
export function rankLudoPlayers(players: readonly LudoPlayer[]) {
  const ranked = [...players].sort(compare);
  const [first] = ranked;
  const leaders = ranked.filter((player) => first && compare(first, player) === 0);
  const idsOf = (group: LudoPlayer[]) => group.map(({ id }) => id);
  return { leaders: idsOf(leaders), others: idsOf(ranked.slice(leaders.length)) };
}
