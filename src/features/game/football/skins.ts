/*
 * Maps the item ids of discs and pitches to the asset keys of their pictures.
 */
import { footballAssetUrls } from './media.ts';

/**
 * The position in the list picks the picture, so new ids belong at the end: inserting or
 * reordering shifts all that follow.
 */
const picturesOf = (kind: 'DISC' | 'PITCH', itemIds: readonly string[]): ReadonlyMap<string, string> =>
  new Map(
    itemIds.map((id, index) => {
      // Index 1 becomes "002", so `football_disc_pixel_galaxy` gets `DISC-002.png`.
      const number = String(index + 1).padStart(3, '0');
      return [id, footballAssetUrls[`./download/images/${kind}-${number}.png`] ?? ''];
    }),
  );

/** Asset keys of the discs' pictures by item id. */
export const footballDiscTextures = picturesOf('DISC', [
  'football_disc_star_yellow',
  'football_disc_pixel_galaxy',
  'football_disc_red_shadow_rook',
  'football_disc_blue_hexagon',
  'football_disc_blue_capsule',
  'football_disc_blue_star',
  'football_disc_blue_lines',
  'football_disc_neon_kitten',
  'football_disc_brown_eye',
]);

/** Asset keys of the pitches' pictures by item id. */
export const footballPitchTextures = picturesOf('PITCH', [
  'football_pitch_urban_asphalt',
  'football_pitch_frost_ice',
  'football_pitch_glass_over_city',
  'football_pitch_sandy_beach',
]);
