import type { BufferGeometry } from 'three';

/** Copies a geometry with its own vertex colours, also while weights are painted on it. */
export function unpaintedCopy(geometry: BufferGeometry): BufferGeometry {
  const copy = geometry.clone();
  const { wpOrig, wpAttr: _paint, ...userData } = geometry.userData;
  copy.userData = userData;
  if (wpOrig) copy.setAttribute('color', wpOrig.clone());
  else if (wpOrig === null) copy.deleteAttribute('color');
  return copy;
}
