/*
 * Plays football on two phones against a real server, from the choice of formations to the end of
 * the match. `layChance` puts a position straight into the match and waits until the shooter's
 * page shows the turn; `shoot` then pulls a disc with a finger. The results are read from both
 * pages and from the match itself. All tests share one match and run in order: the first one
 * leaves the formation phase, and the last one finishes the game.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { FootballBody, FootballDisc, FootballState } from '#rules/football/football.ts';
import { createFootballKickoff } from '#rules/football/formations.ts';
import { footballDiscRadius, footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';
import { pullDisc } from './kit/footballDisc.ts';
import { drawLess, LayableTable, turnFrom } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

let game: LayableTable<FootballState>;
let home: Seat;
let away: Seat;

beforeAll(async () => {
  game = await LayableTable.open('football', [], drawLess);
  [home, away] = game.table.seats;
  await game.table.start();
});
afterAll(() => game?.close());

const readState = () => game.match.state as FootballState;
/**
 * The label counts from the view of the page's own player, so the same score reads differently on
 * the two phones.
 */
const score = ({ page }: Seat) => page.locator('.football-score').getAttribute('aria-label');
const isOnTurn = ({ page }: Seat) => page.locator('.football-score[data-my-turn]').waitFor();
/**
 * The page marks its body while a disc is held, which is the sign that a pull was taken.
 */
const pulling = ({ page }: Seat) => page.locator('body[data-football-dragging]');

const still = { vx: 0, vy: 0 };
const disc = (side: 'home' | 'away', num: number, x: number, y: number): FootballDisc => ({
  id: `${side}-${num}`,
  side,
  num,
  x,
  y,
  ...still,
});

/** Gives the turn to a player whose disc 1 stands behind the ball, straight before the opponent's goal. */
async function layChance(shooter: Seat, change: Partial<FootballState> = {}) {
  const isHome = shooter === home;
  const middle = footballPitchWidth / 2;
  // Mirrors a position for the away side. Home shoots towards y = 0, so its ball lies at 60 and
  // its disc at 140, 80 behind the ball; for away both are measured from the other end of the
  // pitch.
  const at = (y: number) => (isHome ? y : footballPitchHeight - y);
  const ball: FootballBody = { x: middle, y: at(60), ...still };
  const discs = [
    disc(isHome ? 'home' : 'away', 1, middle, at(140)),
    disc(isHome ? 'away' : 'home', 1, 40, at(300)),
  ];
  // `change` is spread last, so a test can replace anything laid here, even the discs and the
  // ball.
  await game.lay((state) => ({
    ...state,
    phase: 'playing',
    homeFormationId: '2-2',
    awayFormationId: '2-2',
    discs,
    ball,
    // Not a kickoff; the shot is not shown, as this disc does not exist.
    lastShot: { discNum: 99, dirX: 1, dirY: 0, power: 0, userId: 'none', eventId: `${game.match.version}` },
    currentTurnUserId: shooter.player.id,
    startsAt: null,
    ...turnFrom(Date.now()),
    ...change,
  }));
  await isOnTurn(shooter);
}

/**
 * The disc flies against the pull: drawn 70 down the screen, it shoots up, which is towards the
 * opponent on either phone.
 */
const goalPull = { discNum: 1, x: 0, y: 70 };

/** Pulls until the phone has taken the disc: it may not have received the position yet. */
const shoot = (seat: Seat, pull = goalPull) =>
  waitFor('a pull', async () => {
    // Starts as false in each attempt, so a former one can't count for this one.
    let hasBegun = false;
    await pullDisc(seat, readState(), {
      ...pull,
      whileHeld: async () => {
        // A pull the page didn't take ends in a timeout after two seconds, which becomes false and
        // leads to another try.
        hasBegun = await pulling(seat)
          .waitFor({ state: 'attached', timeout: 2000 })
          .then(() => true)
          .catch(() => false);
      },
    });
    return hasBegun;
  });

it('starts when both players have chosen a formation', async () => {
  await home.page.getByRole('button', { name: '۲-۲ دفاعی' }).tap();
  await home.page.getByText('آرایش شما: ۲-۲ دفاعی').waitFor();
  await away.page.getByRole('button', { name: '۱-۳ جلوتر' }).tap();
  await isOnTurn(home);
  expect(readState()).toMatchObject(createFootballKickoff('2-2-defensive', '1-3'));
});

it('shoots on both phones up the screen, and counts the goals', async () => {
  await layChance(home);
  await shoot(home);
  // Waits for the label, as the goal counts only after the shot has run.
  await waitFor('the goal of "home"', () => score(home).then((text) => text === 'شما 1، حریف 0'));
  // After a goal the turn goes to the side that conceded it.
  await isOnTurn(away);
  expect(await score(away)).toBe('شما 0، حریف 1');

  await layChance(away);
  await shoot(away);
  await waitFor('the goal of "away"', () => score(away).then((text) => text === 'شما 1، حریف 1'));
  await isOnTurn(home);
});

it.each([
  ['a low phone', { width: 360, height: 560 }],
  ['a computer', { width: 1280, height: 800 }],
])('shows the whole pitch on %s: a disc at the own goal line can be pulled', async (_name, screen) => {
  const { page } = home;
  // Kept so that the later tests get the phone's own size back.
  const phoneScreen = page.viewportSize() ?? screen;
  await page.setViewportSize(screen);
  // The disc touches the home goal line, the lowest place on the home screen and the first to be
  // cut off if the pitch doesn't fit.
  const keeper = disc('home', 1, footballPitchWidth / 2, footballPitchHeight - footballDiscRadius);
  await layChance(home, { discs: [keeper] });
  // Pulled up the screen, as there is no pitch left below the disc.
  await shoot(home, { discNum: 1, x: 0, y: -60 });
  await page.setViewportSize(phoneScreen);
});

it('gives the turn back after a shot that the server refuses', async () => {
  await layChance(home);
  game.changeSilently();
  // Read after the silent change, so an equal version at the end shows that the shot itself added
  // nothing.
  const { version } = game.match;
  await shoot(home);
  // The page first gives the turn away as though the shot were played, and takes it back once the
  // refusal arrives.
  await home.page.locator('.football-score:not([data-my-turn])').waitFor();
  await isOnTurn(home);
  expect(game.match.version).toBe(version);
});

it('drops a pull when the turn has run out or a dialog opens', async () => {
  await layChance(home);
  const { version } = game.match;
  await pullDisc(home, readState(), {
    ...goalPull,
    whileHeld: async () => {
      await pulling(home).waitFor({ state: 'attached' });
      // The turn passes to the opponent while the finger is still down, and the page has to let go
      // of the disc by itself.
      await game.lay((state) => ({ ...state, currentTurnUserId: away.player.id }));
      await pulling(home).waitFor({ state: 'detached' });
    },
  });
  await layChance(home);
  const leave = home.page.getByText('کنسل بازی');
  await waitFor('the menu', async () => {
    // Chromium sometimes swallows an emulated tap right after a pull.
    await home.page.getByRole('button', { name: 'منوی بازی' }).tap();
    return leave.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  });
  await leave.tap();
  await home.page.getByRole('dialog').waitFor();
  await pullDisc(home, readState(), {
    ...goalPull,
    // The dialog lies over the board, so the same pull must not even begin.
    whileHeld: async () => expect(await pulling(home).count()).toBe(0),
  });
  // The two steps are the position laid during the first pull and the second `layChance`; a shot
  // from either pull would add a third.
  expect(game.match.version).toBe(version + 2);
});

it('ends with the third goal, even an own goal', async () => {
  // The dialog of the previous test is still open on this page, and the reload gets rid of it.
  await home.page.reload();
  await layChance(home, {
    goals: { home: 1, away: 2 },
    ball: { x: footballPitchWidth / 2, y: footballPitchHeight - 60, ...still },
    discs: [disc('home', 1, footballPitchWidth / 2, footballPitchHeight - 140)],
  });
  // The ball lies between the disc and the home goal, so the pull is turned round: 70 up the
  // screen sends the disc down. Away had two goals and gets its third from this one.
  await shoot(home, { ...goalPull, y: -70 });
  await Promise.all([away.page.getByText('بردی').waitFor(), home.page.getByText('باختی').waitFor()]);
  await Promise.all(game.table.seats.map(({ page }) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
});
