import {
  type FootballDisc,
  type FootballLastShot,
  type FootballShotInput,
  type FootballSide,
  type FootballState,
  isKickoffAfter,
} from '#rules/football/football.ts';
import type { UserId } from '#rules/records/ids.ts';
import { bodiesBetween, emptyPitch, type FootballBodies, restingBodies } from './bodies.ts';
import { ShotReplay, type ShotStage } from './replay.ts';
import { footballShotIdentity, getFootballShotKey } from './shotIdentity.ts';

export interface FootballGoalFlash {
  text: string;
  /** The viewer's side has scored. */
  mine: boolean;
  foul?: true;
}

export interface PlaybackStage extends ShotStage {
  whistle(moment: 'start' | 'end'): void;
  /** A goal that counts; its replay has just ended. No kickoff follows a goal that wins the match. */
  celebrate(side: FootballSide, hasKickoff: boolean): void;
  /** The bodies stand where the server has them. */
  settle(): void;
  /** Something that the board shows may have changed. */
  changed(): void;
}

/** Milliseconds between the end of a shot and the next positions. */
const pauses = { plain: 40, ownGoalscoring: 900, otherGoalscoring: 1400 };
/** Seconds in which ball and discs slide to places where the last shot has not left them. */
const slideTime = 0.4;
const flashDelayMs = 500;
const flashMs = 1600;

interface Slide {
  from: FootballBodies;
  to: FootballBodies;
  /** Seconds since it began. */
  time: number;
}

/** The side of a player; spectators see the pitch like "home". */
export const footballSideOf = (state: FootballState | null, userId: UserId | null): FootballSide =>
  state?.players.find(({ id }) => id === userId)?.side ?? 'home';

/**
 * Shows the shots that the server reports one after the other, and the viewer's own ones at once. Positions are taken
 * from the server only after a shot has been shown.
 */
export class ShotPlayback {
  /** The state of the shot that is shown: the latest one, unless shots are waiting. */
  state: FootballState | null = null;
  viewerId: UserId | null = null;
  /** The positions to draw. */
  bodies: FootballBodies = emptyPitch();
  goalFlash: FootballGoalFlash | null = null;
  readonly #stage: PlaybackStage;
  #replay: ShotReplay | null = null;
  #slide: Slide | null = null;
  /** The viewer's shot that the server has not answered yet. */
  #sentKey: string | null = null;
  /** Shown when the current replay has ended. */
  #next: FootballState | null = null;
  /** States with further shots, oldest first. */
  #queue: FootballState[] = [];
  #latestShot: string | null = null;
  #latestFoul: string | null = null;
  /** Start of the last state's turn. */
  #turnStartedAt: string | null = null;
  #whistled = { start: false, end: false };
  #pauseTimer: ReturnType<typeof setTimeout> | undefined;
  #flashTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(stage: PlaybackStage) {
    this.#stage = stage;
  }

  get mySide() {
    return footballSideOf(this.state, this.viewerId);
  }

  /** A shot is being shown, or waits for its turn or for the server. */
  get isBusy() {
    return this.#replay !== null || this.#sentKey !== null || this.#queue.length > 0;
  }

  /** The ball or a disc is moving. */
  get isMoving() {
    return this.#replay !== null && !this.#replay.isDone;
  }

  /** `isVisible`: false on a hidden page, which shows no shots. */
  push(state: FootballState, isVisible = true) {
    const shot = footballShotIdentity(state.lastShot);
    const turn = this.#turnStartedAt;
    this.#turnStartedAt = state.turnStartedAt;
    if (!this.state) {
      this.#latestShot = shot;
      this.#latestFoul = shot;
      this.#whistled = { start: state.status === 'playing', end: state.status === 'finished' };
      this.state = state;
      this.bodies = restingBodies(state);
      return;
    }
    this.#whistle(state);
    const isNew = shot !== null && shot !== this.#latestShot;
    if (isNew) this.#latestShot = shot;
    // After a lost connection earlier shots are missing, and this one began elsewhere.
    const shotTurn = isNew ? state.lastShot?.turnStartedAt : null;
    const isAnswer = state.lastShot !== null && this.#sentKey === getFootballShotKey(state.lastShot);
    const hasMissedShots = Boolean(turn && shotTurn) && shotTurn !== turn && !isAnswer;
    if (!isVisible || hasMissedShots) this.#skipTo(state);
    else if (isNew && state.lastShot) this.#takeShot(state, state.lastShot);
    else this.#takeChange(state);
  }

  /** Shows a shot that has just been sent. */
  shoot(shot: FootballShotInput) {
    if (!this.state || !this.viewerId) return;
    const isCelebrated = !isKickoffAfter(this.state.lastShot);
    if (this.#start({ ...shot, userId: this.viewerId }, isCelebrated)) {
      this.#sentKey = getFootballShotKey({ ...shot, userId: this.viewerId });
    }
  }

  advance(seconds: number) {
    if (this.#slide) this.#slideOn(this.#slide, seconds);
    const replay = this.#replay;
    if (!replay || replay.isDone) return;
    this.bodies = replay.advance(seconds);
    if (!replay.isDone) return;
    const side = replay.celebratedSide;
    if (side) this.#celebrate(side);
    const isOwn = this.#sentKey !== null || this.#next?.lastShot?.userId === this.viewerId;
    const goalPause = isOwn ? pauses.ownGoalscoring : pauses.otherGoalscoring;
    this.#pauseTimer = setTimeout(() => this.#finishReplay(), side ? goalPause : pauses.plain);
  }

  stop() {
    clearTimeout(this.#pauseTimer);
    clearTimeout(this.#flashTimer);
    this.#replay = null;
  }

  #slideOn(slide: Slide, seconds: number) {
    slide.time += seconds;
    if (slide.time >= slideTime) return this.#endSlide();
    this.bodies = bodiesBetween(slide.from, slide.to, 1 - (1 - slide.time / slideTime) ** 3);
  }

  #endSlide() {
    if (this.#slide) this.bodies = this.#slide.to;
    this.#slide = null;
  }

  #takeShot(state: FootballState, shot: FootballLastShot) {
    const isShown = this.#sentKey === getFootballShotKey(shot);
    if (isShown) {
      this.#sentKey = null;
      this.#takeChange(state);
      return;
    }
    // The server goes on without the viewer's shot, so it has refused it.
    if (this.#sentKey !== null) {
      this.#sentKey = null;
      this.#next ??= this.state;
    }
    this.#queue.push(state);
    if (!this.#replay) this.#finishReplay();
  }

  /** Takes a state whose shot has been shown, is being shown or is the last one in the queue. */
  #takeChange(state: FootballState) {
    if (this.#queue.length > 0) {
      this.#queue[this.#queue.length - 1] = state;
    } else if (this.#replay) {
      this.state = state;
      this.#next = state;
    } else {
      // Also answers a refused shot whose replay has ended.
      this.#sentKey = null;
      this.#show(state);
    }
  }

  #skipTo(state: FootballState) {
    this.stop();
    this.goalFlash = null;
    this.#sentKey = null;
    this.#next = null;
    this.#queue = [];
    this.#latestFoul = this.#latestShot;
    this.#show(state);
    this.#slide = null;
    this.bodies = restingBodies(state);
  }

  #finishReplay() {
    this.#replay = null;
    if (this.#next) {
      // Without an answer to the viewer's shot, this is the state after its refusal.
      this.#sentKey = null;
      this.#show(this.#next);
    }
    this.#next = null;
    let state = this.#queue.shift();
    while (state && !this.#startShotOf(state)) {
      this.#show(state);
      state = this.#queue.shift();
    }
    this.#stage.changed();
  }

  #startShotOf(state: FootballState): boolean {
    this.state = state;
    const { lastShot } = state;
    if (!lastShot || !this.#start(lastShot, lastShot.foul !== 'kickoff_goal')) return false;
    this.#next = state;
    return true;
  }

  #start(shot: FootballLastShot, isCelebrated: boolean): boolean {
    this.#endSlide();
    const side = footballSideOf(this.state, shot.userId);
    const pitchItemId = this.state?.pitchItemId ?? null;
    const replay = ShotReplay.start(this.bodies, { ...shot, side }, pitchItemId, isCelebrated, this.#stage);
    if (!replay) return false;
    this.stop();
    this.goalFlash = null;
    this.#replay = replay;
    this.#stage.changed();
    return true;
  }

  #show(state: FootballState) {
    this.#stage.settle();
    this.state = state;
    // The ball of the winning goal stays in the net.
    if (state.status !== 'finished' || !state.lastShot?.scoredSide) this.#place(restingBodies(state));
    const foul = state.lastShot?.foul ? footballShotIdentity(state.lastShot) : null;
    if (foul && foul !== this.#latestFoul) {
      this.#latestFoul = foul;
      this.#stage.whistle('start');
      this.#flash({ text: 'خطا', mine: false, foul: true });
    }
    this.#stage.changed();
  }

  #place(to: FootballBodies) {
    const from = this.bodies;
    const isSame = (disc: FootballDisc, index: number) => disc.id === from.discs[index]?.id;
    this.#slide = to.discs.every(isSame) ? { from, to, time: 0 } : null;
    if (!this.#slide) this.bodies = to;
  }

  #celebrate(side: FootballSide) {
    this.#stage.celebrate(side, this.#next?.status !== 'finished');
    const mine = side === this.mySide;
    const flash = { text: mine ? 'گل!' : 'گل حریف!', mine };
    clearTimeout(this.#flashTimer);
    this.#flashTimer = setTimeout(() => this.#flash(flash), flashDelayMs);
  }

  #flash(flash: FootballGoalFlash) {
    clearTimeout(this.#flashTimer);
    this.goalFlash = flash;
    this.#stage.changed();
    this.#flashTimer = setTimeout(() => {
      this.goalFlash = null;
      this.#stage.changed();
    }, flashMs);
  }

  #whistle({ phase, status }: FootballState) {
    const moment =
      status === 'finished' ? 'end' : status === 'playing' && phase === 'playing' ? 'start' : null;
    if (!moment || this.#whistled[moment]) return;
    this.#whistled[moment] = true;
    this.#stage.whistle(moment);
  }
}
