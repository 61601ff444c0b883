/** Texture keys of the disc football scene, by item id. */
export const footballDiscTextureKey = (id: string) => `football-disc-item-${id}`;
export const footballDiscShadowKey = (id: string) => `football-disc-shadow-item-${id}-v2`;

export interface FootballPitchLayout {
  nativeW: number;
  nativeH: number;
  /** The pitch as fractions of the picture's size. */
  uv: { u0: number; v0: number; u1: number; v1: number };
}

type Field = [x0: number, y0: number, x1: number, y1: number];

const nativeW = 1080;
const nativeH = 2400;
const defaultField: Field = [53, 486, 1026, 1916];

/** Position of the pitch in pixels, for pictures that differ from the default one. */
const fields: Partial<Record<string, Field>> = {
  football_pitch_urban_asphalt: [55, 485, 1024, 1914],
  football_pitch_frost_ice: [53, 486, 1025, 1913],
};

export function footballPitchLayout(id?: string | null): FootballPitchLayout {
  const [x0, y0, x1, y1] = fields[id ?? ''] ?? defaultField;
  return {
    nativeW,
    nativeH,
    uv: { u0: x0 / nativeW, v0: y0 / nativeH, u1: x1 / nativeW, v1: y1 / nativeH },
  };
}
