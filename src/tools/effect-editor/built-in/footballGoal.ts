/*
 * Builds an effect document with a single layer from the sprite sheet of the goal burst. The sheet
 * is loaded into a canvas, its cells are copied in reading order into one row, and that row is
 * stored in the document as a PNG data URL. Cell size, count and rate come from the sprite's
 * configuration, so cutting and duration stay in step with it.
 */
import {
  type EffectDocument,
  effectPlaybackRules,
  effectPoseDefaults,
} from '#board-kit/effects/effectDocument.ts';
import { goalExplosionSpriteConfig } from '#board-kit/effects/goalExplosion.ts';
import { loadImageCanvas } from '#media/assetManager.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { makeCanvas } from '#media/svgPicture.ts';

const sheetUrl = gameMediaUrl(
  'src/features/game/football/download/images/FX-effect-Goals/goal-explosion.png',
);
const { frameSize, frameCount, frameRate, goalWidthRatio } = goalExplosionSpriteConfig;

/** Copies the cells that the game plays into one row. */
function cutGoalStrip(sheet: HTMLCanvasElement): HTMLCanvasElement {
  const columns = Math.floor(sheet.width / frameSize);
  const rows = Math.floor(sheet.height / frameSize);
  // Only whole cells count. With too few of them the end of the strip would stay blank, so loading
  // fails instead.
  if (columns * rows < frameCount) throw new Error('تعداد فریم‌های تصویر گل کمتر از تنظیمات بازی است.');
  const { canvas, context } = makeCanvas(frameSize * frameCount, frameSize);
  for (let cell = 0; cell < frameCount; cell += 1) {
    // With 4 columns, for example, cell 6 is taken from column 2 of row 1, both counted from zero.
    const x = (cell % columns) * frameSize;
    const y = Math.floor(cell / columns) * frameSize;
    context.drawImage(sheet, x, y, frameSize, frameSize, cell * frameSize, 0, frameSize, frameSize);
  }
  return canvas;
}

/** The burst behind a goal as an effect document; its unit is the goal's width. */
export async function loadFootballGoalClip(): Promise<EffectDocument> {
  const strip = cutGoalStrip(await loadImageCanvas(sheetUrl));
  // Frames divided by frames per second give seconds: 30 frames at 24 per second would last 1250
  // ms.
  const durationMs = Math.round((frameCount / frameRate) * 1000);
  return {
    format: 'nuvaro.effect.v3',
    space: '2d',
    id: 'goal-explosion',
    name: 'انفجار گل',
    game: 'football',
    trigger: 'At the scored goal mouth. Width is expressed in goal widths.',
    playback: effectPlaybackRules,
    durationMs,
    images: { goal: strip.toDataURL('image/png') },
    layers: [
      {
        name: 'گل',
        image: 'goal',
        columns: frameCount,
        rows: 1,
        color: '#ffffff',
        blend: 'normal',
        facingAxes: [],
        autoKey: [],
        base: { ...effectPoseDefaults, size: goalWidthRatio },
        frames: [{ ms: 0 }, { ms: durationMs }],
      },
    ],
  };
}
