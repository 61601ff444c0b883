import { type AnimationAction, type AnimationMixer, LoopOnce, LoopRepeat, type Object3D } from 'three';
import { findClip } from '#board-kit/rig/clips.ts';
import { tableArenaPickupMs, tableArenaTurnLeadMs } from '#rules/table-arena/timing.ts';
import type { ShotDirection } from './seats.ts';

/** What a character needs to know of the match. Times are in milliseconds of the game's clock. */
export interface SeatedTurn {
  isAlive: boolean;
  isOnTurn: boolean;
  /** He is on turn and has taken the gun. */
  hasPickedUpGun: boolean;
  canPickUpGun: boolean;
  pickupEndsAt: number;
  /** End of his look at the shell; 0 while he doesn't look at it. */
  peekEndsAt: number;
  /** His latest shot, null if somebody else fired the last one. */
  shot: { key: string; direction: ShotDirection } | null;
}

export interface GunHand {
  /** With the sound of a hand that takes it. */
  grab: (withSound: boolean) => void;
  release: (withSound: boolean) => void;
}

const shootClips: Record<ShotDirection, string> = {
  self: 'ShootSelf',
  left: 'ShootLeft',
  right: 'ShootRight',
  forward: 'Shoot',
};

type ClipName = 'Idle' | 'IdleGun' | 'Die' | 'shot';

/** Chooses the clips of a seated character, and the moments at which the gun passes into and out of his hand. */
export class SeatedClips {
  #current: { name: ClipName; action: AnimationAction } | null = null;
  #lastShot: string | null;
  /** Moment at which he began to put the gun back. */
  #putBackFrom: number | null = null;
  /** As of the shot that is being played. */
  #keepsGun = false;

  /** `lastShot`: the key of a shot that must not be played again. `idleOffset`: share of the clip, from 0 to 1. */
  constructor(
    private readonly character: Object3D,
    private readonly mixer: AnimationMixer,
    private readonly gun: GunHand,
    lastShot: string | null,
    private readonly idleOffset: number,
    /** True when he already holds it as the scene is rebuilt. */
    public holdsGun = false,
  ) {
    this.#lastShot = lastShot;
  }

  get name(): ClipName | undefined {
    return this.#current?.name;
  }

  /** Weight with which a clip shows, which changes while clips fade. */
  weightOf(name: 'Idle' | 'IdleGun'): number {
    const clip = findClip(this.character.animations, name);
    const action = clip && this.mixer.existingAction(clip);
    return action?.isScheduled() ? action.getEffectiveWeight() : 0;
  }

  /** Progress of the hand that takes the gun (0 to 1) or puts it down (1 to 0); null while it does neither. */
  motionProgress({ hasPickedUpGun, pickupEndsAt, peekEndsAt }: SeatedTurn, now: number): number | null {
    const share = (ms: number) => Math.min(1, Math.max(0, ms / tableArenaPickupMs));
    if (this.#putBackFrom !== null) return 1 - share(now - this.#putBackFrom);
    if (peekEndsAt > now) return share(Math.min(now - peekEndsAt + tableArenaTurnLeadMs, peekEndsAt - now));
    return hasPickedUpGun && pickupEndsAt > now ? 1 - share(pickupEndsAt - now) : null;
  }

  hold(holdsGun: boolean, withSound: boolean) {
    if (holdsGun === this.holdsGun) return;
    this.holdsGun = holdsGun;
    if (holdsGun) this.gun.grab(withSound);
    else this.gun.release(withSound);
  }

  /** Call it in every frame before the mixer's update. */
  follow(turn: SeatedTurn, now: number) {
    const { isAlive, isOnTurn, hasPickedUpGun, canPickUpGun, pickupEndsAt, peekEndsAt, shot } = turn;
    if (shot && shot.key !== this.#lastShot) {
      this.#lastShot = shot.key;
      this.#putBackFrom = null;
      this.#keepsGun = isOnTurn && hasPickedUpGun;
      if (this.#play('shot', this.#findShootClip(shot.direction), 0.1)) this.hold(true, false);
    }
    if (this.name === 'shot') {
      if (!this.#current?.action.paused) return;
      if (isAlive) this.#loop('IdleGun');
      if (isAlive && !this.#keepsGun) this.#putBackFrom = now;
    }
    if (!isAlive) {
      this.#putBackFrom = null;
      this.hold(false, false);
      // He who is dead in a new scene fell long ago.
      const hasFallen = this.name === undefined;
      if (this.name !== 'Die') this.#play('Die', 'Die', 0.12);
      if (hasFallen && this.#current) this.#current.action.time = this.#current.action.getClip().duration;
      return;
    }
    if (this.#putBackFrom !== null) {
      if (now - this.#putBackFrom < tableArenaPickupMs) return;
      this.#putBackFrom = null;
    }
    if (peekEndsAt > now) {
      this.#loop('IdleGun');
    } else if (isOnTurn && hasPickedUpGun && (canPickUpGun || this.holdsGun)) {
      if (pickupEndsAt <= now) this.hold(true, false);
      this.#loop('IdleGun');
    } else {
      this.hold(false, false);
      this.#loop('Idle');
    }
  }

  #findShootClip(direction: ShotDirection): string {
    const name = shootClips[direction];
    return findClip(this.character.animations, name) ? name : shootClips.forward;
  }

  #loop(name: 'Idle' | 'IdleGun') {
    if (this.name === name) return;
    const action = this.#start(name, name, 0.2);
    if (!action) return;
    action.setLoop(LoopRepeat, Number.POSITIVE_INFINITY);
    // Neighbours who breathe in step look like machines.
    action.time = this.idleOffset * action.getClip().duration;
  }

  #play(name: ClipName, clipName: string, fadeSeconds: number): boolean {
    const action = this.#start(name, clipName, fadeSeconds);
    action?.setLoop(LoopOnce, 1);
    if (action) action.clampWhenFinished = true;
    return action !== null;
  }

  #start(name: ClipName, clipName: string, fadeSeconds: number): AnimationAction | null {
    const clip = findClip(this.character.animations, clipName);
    if (!clip) return null;
    const action = this.mixer.clipAction(clip);
    const before = this.#current?.action;
    this.#current = { name, action };
    action.reset().setEffectiveWeight(1).play();
    if (before && before !== action) {
      before.fadeOut(fadeSeconds);
      action.fadeIn(fadeSeconds);
    }
    return action;
  }
}
