// One door to all art scripts:
//   npx tsx art/make.ts                       makes everything
//   npx tsx art/make.ts games                 one kind
//   npx tsx art/make.ts shell mascot:sad      some of a kind, by the names its own script knows
import { spawnSync } from 'node:child_process';

const scripts: Record<string, string> = {
  shell: 'art/pictures/make.ts',
  games: 'art/pictures/games.ts',
  cards: 'art/pictures/cards.ts',
  people: 'art/character/people.ts',
  frames: 'art/pictures/frame-shop.ts',
  sound: 'art/sound/render.ts',
};

const [kind, ...names] = process.argv.slice(2);
if (kind && !scripts[kind]) {
  console.error(`There is no "${kind}". Kinds: ${Object.keys(scripts).join(', ')}.`);
  process.exit(1);
}
for (const each of kind ? [kind] : Object.keys(scripts)) {
  const done = spawnSync('npx', ['tsx', String(scripts[each]), ...names], { stdio: 'inherit' });
  if (done.status !== 0) process.exit(done.status ?? 1);
}
