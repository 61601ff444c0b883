import {
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmdirSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';

/** How long pages of a build find their scripts and media after the next one. */
const keptForMs = 7 * 24 * 3_600_000;

export interface FinishedBuild {
  /** The page and the files beside it, with scripts and styles in `assets/`. */
  folder: string;
  /** What the page was built with. */
  settings: string;
  /** All that the page needs of `media/`. */
  mediaNames: string[];
}

const buildTimes = (root: string) =>
  readdirSync(`${root}/pages`)
    .map(Number)
    .sort((a, b) => a - b);

/** The page comes last and in one step, so that a server finds a whole build at any time. */
function addBuild(root: string, { folder, settings, mediaNames }: FinishedBuild, time: number) {
  const scripts = readdirSync(`${folder}/assets`);
  for (const name of scripts) renameSync(`${folder}/assets/${name}`, `${root}/assets/${name}`);
  rmdirSync(`${folder}/assets`);
  const files = [...scripts.map((name) => `assets/${name}`), ...mediaNames.map((name) => `media/${name}`)];
  writeFileSync(`${folder}/build.json`, JSON.stringify({ settings, files }));
  renameSync(folder, `${root}/pages/${time}`);
}

/** The last build had these folders to itself before builds were kept side by side. */
const formerFolders = ['web', 'earlier'];
const formerTime = 1;

/** Copies it, as a server may still run on it. */
function adoptFormerBuild(root: string) {
  const folder = `${root}/next-former`;
  for (const name of formerFolders) {
    if (existsSync(`${root}/${name}`)) cpSync(`${root}/${name}`, folder, { recursive: true });
  }
  addBuild(root, { folder, settings: '', mediaNames: readdirSync(`${root}/media`) }, formerTime);
}

/** With their compressed copies. */
const manifestFiles = (name: string) => ['', '.br', '.gz'].map((ending) => `media/${name}${ending}`);
/** For pages that know no manifest of their own, or whose own is gone. */
const commonManifest = manifestFiles('asset-manifest.json');

function writeCommonManifest(root: string, manifestName: string) {
  for (const [index, file] of manifestFiles(manifestName).entries()) {
    const unfinished = `${root}/media/${process.pid}`;
    copyFileSync(`${root}/${file}`, unfinished);
    renameSync(unfinished, `${root}/${commonManifest[index]}`);
  }
}

function dropOldPages(root: string, now: number) {
  const times = buildTimes(root);
  const isOld = (_: number, index: number) => now - (times[index + 1] ?? now) > keptForMs;
  for (const time of times.filter(isOld)) rmSync(`${root}/pages/${time}`, { recursive: true });
}

function dropUnneededFiles(root: string, now: number) {
  const needed = new Set(commonManifest);
  for (const time of buildTimes(root)) {
    const { files } = JSON.parse(readFileSync(`${root}/pages/${time}/build.json`, 'utf8'));
    for (const file of files) needed.add(file);
  }
  const shared = ['assets', 'media'].flatMap((folder) =>
    readdirSync(`${root}/${folder}`).map((name) => `${folder}/${name}`),
  );
  const unfinished = readdirSync(root).filter((name) => name.startsWith('next-'));
  for (const path of [...shared, ...unfinished]) {
    // A younger one may belong to a build that is under way.
    const isYoung = now - statSync(`${root}/${path}`).mtimeMs < keptForMs;
    if (!isYoung && !needed.has(path)) rmSync(`${root}/${path}`, { recursive: true });
  }
}

/**
 * Adds a build to those in `root`, as players keep their pages open over a release. Each has a folder in `pages/` that is
 * named after its time; `assets/` and `media/` hold the files of all.
 */
export function publish(root: string, build: FinishedBuild, manifestName: string, now = Date.now()) {
  for (const name of ['assets', 'pages']) mkdirSync(`${root}/${name}`, { recursive: true });
  if (existsSync(`${root}/web/assets`) && !buildTimes(root).includes(formerTime)) adoptFormerBuild(root);
  // The clock may have been wrong at the last build.
  addBuild(root, build, Math.max(now, ...buildTimes(root).map((time) => time + 1)));
  dropOldPages(root, now);
  // The pages of the former build know the common manifest only.
  if (!buildTimes(root).includes(formerTime)) {
    writeCommonManifest(root, manifestName);
    for (const name of formerFolders) rmSync(`${root}/${name}`, { recursive: true, force: true });
  }
  dropUnneededFiles(root, now);
}
