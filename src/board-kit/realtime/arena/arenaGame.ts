import type { Object3D, Quaternion } from 'three';
import type { ArenaPlayerPose, CharacterPlayer, CharacterSlug } from '#rules/records/realtime.ts';
import type { CharacterPose } from '#rules/sharedCharacter.ts';
import type { SnapshotBuffer } from '../snapshotBuffer.ts';

/** Additional movement of one character on top of its animation. */
export interface CharacterAddition {
  /** Added to the character's group, which stands at its feet. */
  part?: Object3D;
  /** Before the animation moves on: takes back what `update` did to the bones. */
  restore(): void;
  /** After the animation has moved on. */
  update(pose: ArenaPlayerPose, rotation: Quaternion, seconds: number): void;
  release(): void;
}

export interface OrbitCamera {
  /** From the followed character, in units. */
  distance: number;
  /** Radians; 0 looks horizontally. */
  pitch: number;
  pitchRange: readonly [least: number, most: number];
  /** The camera aims at a point this far in front of the character. */
  lookAhead: number;
}

/** What distinguishes the games whose characters move freely. */
export interface ArenaGame {
  slug: CharacterSlug;
  spawn(place: number, playerCount: number): CharacterPose;
  /** The page sends the pose of the user's own character; otherwise the server moves it by the stick. */
  sendsPose: boolean;
  canJump: boolean;
  hasFootsteps: boolean;
  camera: OrbitCamera;
  /** CSS class of the background behind the 3D view. */
  background: string;
  /** Height of the names above the ground. */
  labelHeight: number;
  /** Colour of a character's ring and name. `place`: position in the list of players. */
  colorOf(player: CharacterPlayer, place: number): string;
  /** Factor on the speed of animations, for slow motion; 1 when missing. */
  paceOf?(playback: SnapshotBuffer): number;
  /** Called once for each character, which stands upright in its rest pose. */
  addTo?(character: Object3D, color: string): CharacterAddition;
}

/** By seat. */
export const arenaSeatColors = [
  '#67eadc',
  '#ffcc83',
  '#c4adff',
  '#ffa6bb',
  '#8fceff',
  '#b6e986',
  '#ff9b7e',
  '#eadb7d',
] as const;

export const seatColorAt = (place: number): string =>
  arenaSeatColors[place % arenaSeatColors.length] ?? arenaSeatColors[0];

export const seatColorOf = ({ seatIndex }: CharacterPlayer, place: number): string =>
  arenaSeatColors[seatIndex % arenaSeatColors.length] ?? seatColorAt(place);
