/*
 * Turns the text of an effect file into a checked document of the current format. After parsing,
 * `readDocument` checks the document's own fields, then has each layer upgraded, checked and
 * stripped of old fields. All of this changes the freshly parsed object in place, so fields that
 * are not known here stay in it. The first failed check throws, and no partly converted document
 * is returned.
 */
import {
  clampPoseValue,
  type EffectDocument,
  type EffectPoseProperty,
  effectFacingAxes,
  effectPlaybackRules,
  effectPoseDefaults,
  effectPoseProperties,
} from './effectDocument.ts';

type Fields = Record<string, unknown>;
type Version = 1 | 2 | 3;

const versions: Record<string, Version> = {
  'nuvaro.effect.v1': 1,
  'nuvaro.effect.v2': 2,
  'nuvaro.effect.v3': 3,
};

const longestMs = 60_000;
const mostLayers = 128;
const mostCells = 256;
/**
 * Pictures must be embedded as base64; addresses of files elsewhere and other image types are
 * refused.
 */
const pictureUrl = /^data:image\/(png|jpeg|webp);base64,[a-z\d+/=]*$/i;
const color = /^#[\da-f]{6}$/i;
/** Properties that every key of format version 1 has. */
const firstVersionKeys = ['x', 'y', 'z', 'size', 'rotation', 'opacity'] as const;

/**
 * The assertion also narrows types, so code after a check can use the value without a cast.
 */
function check(isRight: boolean): asserts isRight {
  if (!isRight) throw new Error('ساختار فایل افکت معتبر نیست.');
}

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isIntegerIn = (value: unknown, least: number, most: number): value is number =>
  Number.isSafeInteger(value) && Number(value) >= least && Number(value) <= most;
const isPoseProperty = (value: unknown): value is EffectPoseProperty =>
  effectPoseProperties.some((property) => property === value);
/**
 * A value is valid when clamping leaves it alone: an opacity of 1.2 would become 1 and is refused,
 * not corrected.
 */
const isPoseValue = (property: EffectPoseProperty, value: unknown): boolean =>
  typeof value === 'number' && Number.isFinite(value) && clampPoseValue(property, value) === value;
const isDistinct = (values: readonly unknown[]) => new Set(values).size === values.length;

function checkPose(pose: unknown) {
  check(isFields(pose));
  for (const property of effectPoseProperties) check(isPoseValue(property, pose[property]));
}

function checkFrames(frames: unknown, durationMs: number, version: Version) {
  check(Array.isArray(frames) && frames.length > 0);
  // Each key must come at least 1 ms after the one before, which rules out duplicates and wrong
  // order: after a key at 5 the next may be at 6 or later.
  let earliest = 0;
  for (const frame of frames) {
    check(isFields(frame) && isIntegerIn(frame.ms, earliest, durationMs));
    earliest = frame.ms + 1;
    for (const property of effectPoseProperties) {
      const value = frame[property];
      check(value === undefined || isPoseValue(property, value));
    }
    // Version 1 had no partial keys, so a missing property there is an error and not left to
    // interpolation.
    if (version === 1) for (const property of firstVersionKeys) check(frame[property] !== undefined);
  }
}

/** Converts a layer of an older format version to the current one. */
function upgradeLayer(layer: Fields, version: Version) {
  if (version === 1) {
    layer.facingAxes = [...effectFacingAxes];
    layer.base = { ...effectPoseDefaults };
    layer.autoKey = [];
  }
  if (version === 2) {
    check(layer.facing === 'fixed' || layer.facing === 'billboard');
    layer.facingAxes = layer.facing === 'billboard' ? [...effectFacingAxes] : [];
  }
}

/** In older versions a layer that faced the camera rotated only in its own plane. */
function dropTilt(layer: Fields) {
  if (isFields(layer.base)) Object.assign(layer.base, { rotationX: 0, rotationY: 0 });
  for (const frame of Array.isArray(layer.frames) ? layer.frames : []) {
    delete frame.rotationX;
    delete frame.rotationY;
  }
}

function readLayer(layer: unknown, images: Fields, durationMs: number, version: Version) {
  check(isFields(layer));
  check(typeof layer.name === 'string');
  // `Object.hasOwn` keeps inherited names such as 'toString' from counting as pictures.
  check(typeof layer.image === 'string' && Object.hasOwn(images, layer.image));
  check(layer.blend === 'normal' || layer.blend === 'add');
  check(typeof layer.color === 'string' && color.test(layer.color));
  check(isIntegerIn(layer.columns, 1, mostCells) && isIntegerIn(layer.rows, 1, mostCells));
  upgradeLayer(layer, version);

  const { pivotX, geometry, facingAxes, autoKey } = layer;
  check(pivotX === undefined || (typeof pivotX === 'number' && pivotX >= 0 && pivotX <= 1));
  check(geometry === undefined || geometry === 'cylinder');
  check(Array.isArray(facingAxes) && isDistinct(facingAxes));
  check(facingAxes.every((axis) => effectFacingAxes.includes(axis)));
  check(Array.isArray(autoKey) && autoKey.every(isPoseProperty));
  checkPose(layer.base);
  checkFrames(layer.frames, durationMs, version);
  // Has to follow `checkFrames`, which makes sure that each frame is an object, and precede the
  // removal of `facing`, which it still reads.
  if (version === 2 && layer.facing === 'billboard') dropTilt(layer);
  delete layer.facing;
}

function readDocument(document: unknown): asserts document is EffectDocument {
  check(isFields(document));
  const { format, id, name, game, trigger, durationMs, images, layers } = document;
  // An own-property lookup, so a format named like a method of objects yields no version.
  const version =
    typeof format === 'string' && Object.hasOwn(versions, format) ? versions[format] : undefined;
  check(version !== undefined);
  check([id, name, game, trigger].every((text) => typeof text === 'string'));
  check(isIntegerIn(durationMs, 1, longestMs));
  // Version 1 takes the space from the game, whatever the file says; this must happen before the
  // check below.
  if (version === 1) document.space = game === 'football' ? '2d' : '3d';
  check(document.space === '2d' || document.space === '3d');
  check(isFields(images));
  // The pictures are checked before the layers, which refer to them by key.
  check(Object.values(images).every((url) => typeof url === 'string' && pictureUrl.test(url)));
  check(Array.isArray(layers) && layers.length > 0 && layers.length <= mostLayers);
  for (const layer of layers) readLayer(layer, images, durationMs, version);
  // Written last, when every layer has been converted; `version` still holds what the file said.
  document.format = 'nuvaro.effect.v3';
  // Replaces the file's own text, so a document without `playback` is complete too.
  document.playback = effectPlaybackRules;
}

/** Parses an effect file of any format version; throws when anything in it is invalid. */
export function parseEffectDocument(text: string): EffectDocument {
  // Text that is not JSON fails here with the parser's own `SyntaxError` instead of the message
  // used by `check`.
  const document: unknown = JSON.parse(text);
  readDocument(document);
  return document;
}
