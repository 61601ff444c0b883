// Matches of football and billiards between bots, and between a beginner and the weakest bot:
// node --import ./server/runTypeScript.mjs server/bench/ballGames.ts [matches]
import type { TurnGameState } from '#rules/records/match.ts';
import { playBilliards } from '../games/billiards/selfPlay.ts';
import { playFootball } from '../games/football/selfPlay.ts';

type Skill = Parameters<typeof playFootball>[1]['ann'];
/**
 * The part of both self-play functions that measure needs, so that one loop serves both games.
 */
type Play = (
  seed: number,
  skills: Record<'ann' | 'bob', Skill>,
  inspect: (state: { lastShot: object | null }) => void,
) => TurnGameState;

const matches = Number(process.argv[2] ?? 200);
function measure(game: string, play: Play, skill: Skill, opponent: Skill) {
  let wins = 0;
  const shots: number[] = [];
  for (let seed = 0; seed < matches; seed += 1) {
    // The measured skill plays as ann for even seeds and as bob for odd ones, so that an advantage
    // of either seat evens out.
    const isFirst = seed % 2 === 0;
    const skills = isFirst ? { ann: skill, bob: opponent } : { ann: opponent, bob: skill };
    let count = 0;
    const end = play(seed, skills, ({ lastShot }) => {
      if (lastShot) count += 1;
    });
    // A match without a winner counts as not won, so the share of wins can stay below half between
    // equals.
    if (end.matchWinnerUserId === (isFirst ? 'ann' : 'bob')) wins += 1;
    shots.push(count);
  }
  // Without the comparison, numbers would be sorted as text, with 10 before 9.
  shots.sort((a, b) => a - b);
  // Reads a quantile from the sorted counts: of 200 matches, 0.5 gives index 99 and 1 gives the
  // last, 199.
  const at = (share: number) => shots[Math.floor(share * (matches - 1))];
  console.log(
    `${game}, ${skill} against ${opponent}: wins ${((100 * wins) / matches).toFixed(0)} % of ${matches}; shots: ${at(0.5)} in the middle, ${at(0.1)} to ${at(0.9)} in most, ${at(1)} at most`,
  );
}

measure('football', playFootball, 'beginner', 'easy');
measure('football', playFootball, 'hard', 'hard');
measure('billiards', playBilliards, 'beginner', 'easy');
measure('billiards', playBilliards, 'hard', 'hard');
