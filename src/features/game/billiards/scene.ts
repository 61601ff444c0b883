/*
 * Paints the billiards table on a canvas and places two HTML elements, the ring and the stick,
 * over it. One scene object is changed in place and carries what must last between frames.
 * createBilliardsScene makes it, showBilliardsState installs a new view, and drawBilliardsScene
 * paints that view for a given game time, or nothing before the first view. A frame first advances
 * the replay, which feeds the sounds and the pocket animations, and only then picks the balls to
 * show. The returned flag tells the caller whether another frame is needed.
 */
import type { BallSphereRenderer } from '#board-kit/ball/ballSphere.ts';
import {
  type BilliardsBall,
  type BilliardsShot,
  type BilliardsState,
  billiardsBallRadius,
  billiardsTableHeight,
  billiardsTableWidth,
} from '#rules/billiards/billiards.ts';
import type { UserId } from '#rules/records/ids.ts';
import {
  createBilliardsBallGloss,
  createBilliardsBallShadow,
  createBilliardsBallSprite,
} from './ballSprites.ts';
import { aimingGap, type Backswing, cueTip, strikingGap } from './cue.ts';
import {
  type BilliardsPocketAnimation,
  billiardsPocketLabelMs,
  drawPocketLabel,
  findFreeLane,
  isDropShown,
  isSinking,
  sinkingBall,
} from './drops.ts';
import { measurePull, type Pull } from './pull.ts';
import {
  advanceBilliardsReplay,
  type BilliardsReplay,
  createBilliardsReplay,
  isReplayDone,
  readReplayBalls,
} from './replay.ts';
import type { BilliardsSoundController } from './sounds.ts';
import {
  billiardsOuterHeight,
  billiardsOuterWidth,
  billiardsPixelsPerUnit,
  billiardsPocketLabelColor,
  billiardsPullPower,
  billiardsRailMarginX,
  billiardsRailMarginY,
} from './table.ts';

interface Point {
  x: number;
  y: number;
}

/** What is shown; replaced whenever the state or the viewer's rights change. */
export interface BilliardsView {
  state: BilliardsState;
  userId: UserId | null;
  isMyTurn: boolean;
  sounds: BilliardsSoundController | null;
  /** Game time in milliseconds; infinite without a turn. */
  turnStartsAt: number;
  /** Null when the committed balls are shown. */
  replay: BilliardsReplay | null;
  /** Where each ball was last drawn. */
  drawn: Map<number, Point>;
}

/** The table's elements and what the board remembers between frames. */
export interface BilliardsScene {
  context: CanvasRenderingContext2D;
  /** Around the cue ball while it is the viewer's turn. */
  ring: HTMLElement;
  stick: HTMLElement;
  shadow: HTMLCanvasElement;
  gloss: HTMLCanvasElement;
  /**
   * One renderer for each ball number, made on first use. They belong to the scene and not to the
   * view, so a ball keeps its orientation when a new state arrives.
   */
  sprites: Map<number, BallSphereRenderer>;
  drops: BilliardsPocketAnimation[];
  pull: Pull | null;
  /** The viewer's shot until the server answers. */
  sent: BilliardsShot | null;
  backswing: Backswing;
  /** The steps of the current turn's replay whose sounds were played. */
  heard: { turn: string | null; steps: number };
  view: BilliardsView | null;
}

export function createBilliardsScene(
  canvas: HTMLCanvasElement,
  ring: HTMLElement,
  stick: HTMLElement,
): BilliardsScene | null {
  const context = canvas.getContext('2d');
  if (!context) return null;
  // From here on all drawing is in table units, with the origin inside the rails. With 2 pixels to
  // a unit and margins of 38 and 36, the table's point (0, 0) lies on canvas pixel (76, 72), and
  // the left and top rails have negative coordinates.
  context.setTransform(
    billiardsPixelsPerUnit,
    0,
    0,
    billiardsPixelsPerUnit,
    billiardsRailMarginX * billiardsPixelsPerUnit,
    billiardsRailMarginY * billiardsPixelsPerUnit,
  );
  context.imageSmoothingQuality = 'medium';
  return {
    context,
    ring,
    stick,
    shadow: createBilliardsBallShadow(),
    gloss: createBilliardsBallGloss(),
    sprites: new Map(),
    drops: [],
    pull: null,
    sent: null,
    backswing: { fromGap: 0, startedAt: 0 },
    heard: { turn: null, steps: 0 },
    view: null,
  };
}

/**
 * Starts a new view without forgetting the turn. What was heard is reset only when turnStartedAt
 * differs, so a change of the viewer's rights in mid-replay does not make old steps count as
 * unheard.
 */
export function showBilliardsState(
  scene: BilliardsScene,
  shown: Pick<BilliardsView, 'state' | 'userId' | 'isMyTurn' | 'sounds'>,
  now: number,
) {
  const { turnStartedAt } = shown.state;
  const turnStartsAt = turnStartedAt ? Date.parse(turnStartedAt) : Number.POSITIVE_INFINITY;
  if (scene.heard.turn !== turnStartedAt) {
    scene.heard = { turn: turnStartedAt, steps: 0 };
    // The viewer's own shot has already set its backswing on release, and resetting it would lose
    // the gap at which the cue was let go. This test relies on scene.sent, so it must come before
    // the line that clears it.
    if (!scene.sent) scene.backswing = { fromGap: 0, startedAt: now };
  }
  scene.pull = null;
  // States are compared by identity. The same state with other rights keeps the unanswered shot,
  // while a new state object ends the wait, whatever it contains.
  if (scene.view?.state !== shown.state) scene.sent = null;
  // A view opened after the turn's start plus the label time gets no replay and shows the
  // committed balls directly. The empty map of drawn positions means that the first frame adds no
  // roll.
  scene.view = {
    ...shown,
    turnStartsAt,
    replay: now < turnStartsAt + billiardsPocketLabelMs ? createBilliardsReplay(shown.state) : null,
    drawn: new Map(),
  };
}

function advance(scene: BilliardsScene, { replay, sounds, state, userId }: BilliardsView, now: number) {
  // Drops live on the scene and can outlast the view that made them, so the old ones are removed
  // even when there is no replay.
  scene.drops = scene.drops.filter((drop) => isDropShown(drop, now));
  if (!replay) return;
  advanceBilliardsReplay(replay, now, scene.heard.steps, {
    onStrike: () => sounds?.cue('strike', 0.5 + 0.5 * replay.shot.power),
    onSound: (kind, speed) => sounds?.contact(kind, speed),
    onPocket(startedAt, ball, pocket) {
      const drop: BilliardsPocketAnimation = {
        ball: { ...ball },
        pocket,
        startedAt,
        lane: findFreeLane(scene.drops, pocket),
        color: billiardsPocketLabelColor(state, userId, ball.number),
      };
      // A new state in the middle of a replay starts it anew.
      const isKnown = scene.drops.some(
        (known) => known.ball.number === ball.number && known.startedAt === startedAt,
      );
      // A view opened well into a replay can report a pocket whose label is already over; such a
      // drop is not added.
      if (!isKnown && isDropShown(drop, now)) scene.drops.push(drop);
    },
  });
  // The count never falls within a turn, because a replay built anew may have done fewer steps
  // than were already heard.
  scene.heard.steps = Math.max(scene.heard.steps, replay.stepsDone);
}

/** The balls that have not been pocketed at the moment that is shown. The list is a new one when that changes. */
export const listBallsInPlay = ({ replay, state }: BilliardsView): readonly BilliardsBall[] =>
  replay && !isReplayDone(replay) ? replay.sim.balls : state.balls;

function findShownBalls(scene: BilliardsScene, { replay, state }: BilliardsView, now: number) {
  if (replay && !isReplayDone(replay)) return readReplayBalls(replay, now);
  // Once the replay is done, the cue ball comes from the committed state and could be seen on the
  // table and in the pocket at once. It is therefore left out while it sinks, unless the viewer is
  // already pulling, since the cue needs a ball to aim from.
  const isCueBallSinking =
    !scene.pull && scene.drops.some((drop) => drop.ball.number === 0 && isSinking(drop, now));
  return isCueBallSinking ? state.balls.filter(({ number }) => number !== 0) : state.balls;
}

function drawBalls(scene: BilliardsScene, { drawn, replay }: BilliardsView, balls: readonly BilliardsBall[]) {
  const { context, gloss, sprites } = scene;
  const size = 2 * billiardsBallRadius;
  for (const { number, x, y } of balls) {
    const sprite = findSprite(sprites, number);
    const last = drawn.get(number);
    // A potted cue ball is put back by hand.
    const isPutBack = number === 0 && replay && isReplayDone(replay) && replay.sim.pocketed.includes(0);
    // The roll is the way covered since the last frame: a ball drawn at (100, 50) and now at (103,
    // 54) rolls by (3, 4). Putting the cue ball back is a jump and must not count as rolling.
    if (last && !isPutBack) sprite.accumulateRoll(x - last.x, y - last.y, billiardsBallRadius);
    drawn.set(number, { x, y });
    sprite.redraw();
    context.drawImage(sprite.canvas, x - billiardsBallRadius, y - billiardsBallRadius, size, size);
    // The gloss is a separate picture over the ball, so it stays upright while the sprite beneath
    // it turns.
    context.drawImage(gloss, x - billiardsBallRadius, y - billiardsBallRadius, size, size);
  }
}

function findSprite(sprites: Map<number, BallSphereRenderer>, number: number): BallSphereRenderer {
  const sprite = sprites.get(number) ?? createBilliardsBallSprite(number);
  sprites.set(number, sprite);
  return sprite;
}

function drawSinkingBalls({ context, drops, gloss, sprites }: BilliardsScene, now: number) {
  for (const drop of drops) {
    if (!isSinking(drop, now)) continue;
    const { opacity, radius, x, y } = sinkingBall(drop, now);
    context.globalAlpha = opacity;
    for (const picture of [findSprite(sprites, drop.ball.number).canvas, gloss]) {
      context.drawImage(picture, x - radius, y - radius, 2 * radius, 2 * radius);
    }
  }
  // The opacity stays set on the context, so without this the balls and labels drawn next would be
  // faded too.
  context.globalAlpha = 1;
}

function drawAimLine({ context }: BilliardsScene, from: Point, angle: number, power: number) {
  // The clip is set before the origin is moved and turned, which keeps its rectangle aligned with
  // the table and ends the line at the rails. The restore undoes the clip, the rotation and the
  // dashes together.
  context.save();
  context.beginPath();
  context.rect(0, 0, billiardsTableWidth, billiardsTableHeight);
  context.clip();
  context.translate(from.x, from.y);
  context.rotate(angle);
  context.setLineDash([3, 4]);
  context.lineWidth = 1.6;
  context.strokeStyle = 'rgba(255,255,255,0.82)';
  context.beginPath();
  context.moveTo(billiardsBallRadius, 0);
  // The line starts at the ball's edge and grows with the power: 24 units long at 0, 92 at 0.5 and
  // 160 at 1.
  context.lineTo(billiardsBallRadius + 24 + 136 * power, 0);
  context.stroke();
  context.restore();
}

/** Direction of the cue and its distance from the ball; null while there is no cue on the table. */
function findCue({ backswing, pull, sent }: BilliardsScene, { replay }: BilliardsView, now: number) {
  const leftMs = replay ? replay.startsAt - now : 0;
  // A replay that has not struck yet comes first, then the viewer's own pull, and last the shot
  // that waits for an answer.
  if (replay && leftMs > 0) {
    const { angle, power } = replay.shot;
    return { angle, gap: strikingGap(power, backswing, now, leftMs) };
  }
  const aim = pull && measurePull(pull);
  // A pull of 2 units or less gives no cue, so the stick does not spin around on the first tiny
  // movements.
  if (aim && aim.distance > 2) return { angle: aim.angle, gap: aimingGap(billiardsPullPower(aim.distance)) };
  return sent && { angle: sent.angle, gap: strikingGap(sent.power, backswing, now) };
}

/** Moves an element to a point of the table. Units of the table's own box need no layout. */
function place(element: HTMLElement, { x, y }: Point, angle = 0) {
  // The rails are added because the percentages refer to the outer box. The point (-38, -36) gives
  // 0 and 0, and the middle of the table gives 50 and 50.
  const across = (100 * (x + billiardsRailMarginX)) / billiardsOuterWidth;
  const down = (100 * (y + billiardsRailMarginY)) / billiardsOuterHeight;
  element.style.transform = `translate(${across.toFixed(3)}cqw, ${down.toFixed(3)}cqh) rotate(${angle.toFixed(4)}rad)`;
}

/** Draws the table as it is at a game time; returns whether it keeps moving. */
export function drawBilliardsScene(scene: BilliardsScene, now: number): boolean {
  const { context, pull, ring, sent, stick, view } = scene;
  if (!view) return false;
  const { isMyTurn, replay, sounds, state, turnStartsAt } = view;
  // This must come first: whether the replay is done, its step count and the drops are all read
  // further down.
  advance(scene, view, now);
  const isRunning = replay !== null && !isReplayDone(replay);
  const isTurnRunning = isMyTurn && now >= turnStartsAt;
  // The same key is passed in each frame of a turn; the controller sees to it that the sound is
  // played once.
  sounds?.turn(isTurnRunning ? state.turnStartedAt : null);
  const balls = findShownBalls(scene, view, now);
  sounds?.roll(isRunning && replay.stepsDone > 0 ? balls : []);

  context.clearRect(-billiardsRailMarginX, -billiardsRailMarginY, billiardsOuterWidth, billiardsOuterHeight);
  // All shadows are painted before any ball, so none falls on top of a neighbouring ball.
  for (const { x, y } of balls) {
    const reach = 2 * billiardsBallRadius;
    context.drawImage(scene.shadow, x - reach, y - reach, 2 * reach, 2 * reach);
  }
  const cueBall = balls.find(({ number }) => number === 0);
  const isRingShown = cueBall !== undefined && isTurnRunning && !isRunning && !sent;
  ring.toggleAttribute('data-shown', isRingShown);
  if (isRingShown) place(ring, cueBall);
  const cue = cueBall ? findCue(scene, view, now) : null;
  stick.toggleAttribute('data-shown', cue !== null);
  if (cueBall && cue) {
    place(stick, cueTip(cueBall, cue.angle, cue.gap), cue.angle);
    if (pull) drawAimLine(scene, cueBall, cue.angle, billiardsPullPower(measurePull(pull).distance));
  }
  drawSinkingBalls(scene, now);
  drawBalls(scene, view, balls);
  for (const drop of scene.drops) drawPocketLabel(context, drop, now);

  // A pull alone does not ask for more frames, because the pointer handlers draw after each
  // movement. A sent shot does, as its cue moves with time.
  return isRunning || (replay !== null && now < turnStartsAt) || scene.drops.length > 0 || sent !== null;
}
