import type { Page } from 'playwright-core';
import { createPitchView, toCanvas } from '#features/game/football/pitchView.ts';
import type { FootballState } from '#rules/football/football.ts';
import { drawFinger } from './finger.ts';

interface DiscPull {
  discNum: number;
  /** Movement of the finger in CSS pixels. */
  x: number;
  y: number;
  whileHeld?: () => Promise<void>;
}

/** Pulls one of the player's own discs with a finger and lets it go. */
export async function pullDisc(
  { page, player }: { page: Page; player: { id: string } },
  state: FootballState,
  { discNum, whileHeld, x, y }: DiscPull,
) {
  const box = await page.locator('.football-canvas > canvas').boundingBox();
  const side = state.players.find(({ id }) => id === player.id)?.side;
  const disc = state.discs.find(({ num, side: owner }) => num === discNum && owner === side);
  if (!box || !disc) throw new Error('There is no such disc');
  const place = toCanvas(createPitchView(box.width, box.height, 1, side === 'away'), disc);
  const start = { x: box.x + place.x, y: box.y + place.y };
  await drawFinger(page, start, { x: start.x + x, y: start.y + y }, whileHeld);
}
