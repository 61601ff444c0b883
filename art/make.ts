// Runs all art scripts:
//   npx tsx art/make.ts                       makes everything
//   npx tsx art/make.ts games                 one kind
//   npx tsx art/make.ts shell mascot:sad      some of a kind, by the names that its own script accepts
import { spawnSync } from 'node:child_process';

const scripts = [
  { kind: 'shell', path: 'art/commands/shell.ts' },
  { kind: 'games', path: 'art/commands/games.ts' },
  { kind: 'cards', path: 'art/games/cards.ts' },
  { kind: 'cards', path: 'art/games/card_table.ts' },
  { kind: 'games', path: 'art/games/sand.ts' },
  { kind: 'people', path: 'art/character/people.ts' },
  { kind: 'dancer', path: 'art/character/dancer.ts' },
  { kind: 'props', path: 'art/props/props.ts' },
  { kind: 'font', path: 'art/app/display_font.py' },
  { kind: 'effects', path: 'art/effects/pictures.ts' },
  { kind: 'frames', path: 'art/avatars/frame-shop.ts' },
  { kind: 'phones', path: 'art/app/phones.ts' },
  { kind: 'sound', path: 'art/sound/render.ts' },
];

const [wanted, ...names] = process.argv.slice(2);
const chosen = scripts.filter(({ kind }) => !wanted || kind === wanted);
if (chosen.length === 0) {
  console.error(`There is no "${wanted}". Kinds: ${scripts.map(({ kind }) => kind).join(', ')}.`);
  process.exit(1);
}
for (const { path } of chosen) {
  // Debian installs the modules for its own Python, which may not be the first one on the PATH.
  const [program, ...words] = path.endsWith('.py') ? ['/usr/bin/python3'] : ['npx', 'tsx'];
  const done = spawnSync(program, [...words, path, ...names], { stdio: 'inherit' });
  if (done.status !== 0) process.exit(done.status ?? 1);
}
