/*
 * Keeps the sprites of the current trick in step with the shared state. A new card arrives in one
 * of two ways: draw lays out a received trick and lets its last card fly in, while join takes over
 * the sprite the viewer dropped. Once a state shows the trick completed, gatherIfComplete lays the
 * cards anew, pulls them to the centre and blocks other drawing through isGathering until a timer
 * ends. It relies on the cards and the count of won tricks recorded at the last drawing.
 */
import type { GameObjects } from 'phaser';
import type { HokmTrickPlay } from '#rules/hokm/cards.ts';
import type { HokmState } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { gatheringMs } from './dealTiming.ts';
import { collectedCardAngles, relativeHokmSeat, seatAnchor, trickCardPose, trickCardSize } from './layout.ts';
import type { HokmTable } from './table.ts';
import { hokmCardTextureKey } from './textures.ts';

const trickDepth = 200;

export const countTricks = ({ tricksWonByTeam: { blue, red } }: HokmState) => blue + red;

const trickKey = (trick: readonly HokmTrickPlay[]) =>
  trick.map(({ card, userId }) => `${userId} ${cardKey(card)}`).join('|');

/** Draws the cards on the table. */
export class Trick {
  readonly #table: HokmTable;
  readonly #onGathered: () => void;
  #sprites: GameObjects.Image[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** The trick that is currently drawn. */
  #plays: readonly HokmTrickPlay[] = [];
  /** How many tricks had been won before it. */
  #earlierTricks = 0;

  constructor(table: HokmTable, onGathered: () => void) {
    this.#table = table;
    this.#onGathered = onGathered;
  }

  clear() {
    for (const sprite of this.#sprites) sprite.destroy();
    this.#sprites = [];
    this.#plays = [];
  }

  /** `isNew`: the last card has just been played and is animated. */
  draw(isNew: boolean) {
    if (this.#table.isGathering) return;
    const { layout, scene, state, viewerId } = this.#table;
    const plays = state?.currentTrick ?? [];
    // After join the confirmed state holds the cards already shown, so the running animation goes
    // on.
    if (trickKey(plays) === trickKey(this.#plays) && this.#sprites.length === plays.length) return;
    this.clear();
    this.#plays = plays;
    // Completing this trick raises the count by one, say from 4 to 5; gatherIfComplete accepts no
    // other step.
    this.#earlierTricks = state ? countTricks(state) : 0;
    this.#lay(plays, trickDepth);
    const last = plays.at(-1);
    const player = state?.players.find(({ id }) => id === last?.userId);
    const sprite = this.#sprites.at(-1);
    if (!isNew || !state || !player || !sprite) return;
    // #lay has put the sprite at its final place, which is read here as the goal before the sprite
    // is moved back to the player's seat.
    const pose = { x: sprite.x, y: sprite.y, angle: sprite.angle };
    const from = seatAnchor(layout, relativeHokmSeat(player, state.players, viewerId));
    sprite.setPosition(from.x, from.y).setAngle(0);
    scene.tweens.add({ targets: sprite, ...pose, duration: 320, ease: 'Cubic.easeOut' });
  }

  /** Animates the viewer's dropped card to the trick. */
  join(sprite: GameObjects.Image, plays: readonly HokmTrickPlay[]) {
    const { layout, scene, state } = this.#table;
    this.#plays = plays;
    this.#earlierTricks = state ? countTricks(state) : 0;
    this.#sprites.push(sprite);
    for (const [index, card] of this.#sprites.entries()) {
      // With one more card the others get new poses, and an older tween would pull against the new
      // one.
      scene.tweens.killTweensOf(card);
      const isPlayed = card === sprite;
      const { height, width } = trickCardSize(layout);
      scene.tweens.add({
        targets: card,
        ...trickCardPose(layout, index, plays.length),
        scaleX: width / card.width,
        scaleY: height / card.height,
        duration: isPlayed ? 320 : 220,
        ease: isPlayed ? 'Cubic.easeOut' : 'Quad.easeOut',
      });
    }
    sprite.setDepth(trickDepth + plays.length);
  }

  /** Animates a trick that has just been completed; the next state is drawn afterwards. */
  gatherIfComplete() {
    const { state } = this.#table;
    if (this.#table.isGathering || !state || state.currentTrick.length > 0) return;
    const { lastPlay, players, trickLeaderUserId } = state;
    const plays = this.#plays;
    // The completing card is not in plays, as the state already has an empty trick. With four
    // players three cards must be shown, and lastPlay adds the fourth.
    if (!lastPlay || !trickLeaderUserId || plays.length === 0 || plays.length !== players.length - 1) return;
    // After a lost connection the cards may be those of an earlier trick.
    if (countTricks(state) !== this.#earlierTricks + 1) return;
    this.clear();
    this.#table.isGathering = true;
    this.#gather([...plays, lastPlay], trickLeaderUserId);
    // A browser timer is not cancelled with the scene, hence stop. The flag has to fall before the
    // callback, since draw returns at once while it is set.
    this.#timer = setTimeout(() => {
      this.clear();
      this.#table.isGathering = false;
      this.#onGathered();
    }, gatheringMs);
  }

  /** Call this when the scene is destroyed. */
  stop() {
    clearTimeout(this.#timer);
  }

  #lay(plays: readonly HokmTrickPlay[], depth: number) {
    const { layout, scene } = this.#table;
    const { height, width } = trickCardSize(layout);
    this.#sprites = plays.map(({ card }, index) => {
      const { angle, x, y } = trickCardPose(layout, index, plays.length);
      return scene.add
        .image(x, y, hokmCardTextureKey(card))
        .setDisplaySize(width, height)
        .setAngle(angle)
        .setDepth(depth + index);
    });
  }

  #gather(plays: readonly HokmTrickPlay[], winnerId: UserId) {
    const { layout, scene } = this.#table;
    this.#lay(plays, 300);
    for (const [index, sprite] of this.#sprites.entries()) {
      const isWinner = plays[index]?.userId === winnerId;
      if (isWinner) sprite.setDepth(320);
      const factor = isWinner ? 1.12 : 0.94;
      // Enlarges the winning card and shrinks the others relative to their present scale: 0.5
      // becomes 0.56 or 0.47. The fourth card starts after 180 ms and ends at 630; what runs
      // beyond gatheringMs is cut off by clear.
      scene.tweens.add({
        targets: sprite,
        x: layout.tableCx,
        y: layout.tableCy,
        angle: collectedCardAngles[index % 4],
        scaleX: factor * sprite.scaleX,
        scaleY: factor * sprite.scaleY,
        duration: 450,
        delay: 60 * index,
        ease: 'Cubic.easeOut',
      });
    }
  }
}
