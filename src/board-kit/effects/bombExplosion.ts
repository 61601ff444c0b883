import document from './documents/bomb-explosion.json' with { type: 'json' };

/** Explosion at the end of a hot potato match, as a file of the effect editor. */
export const bombExplosionEffectJson = JSON.stringify(document);
