import { type Camera, type Object3D, Raycaster, Vector2 } from 'three';
import type { UserId } from '#rules/records/ids.ts';

const ray = new Raycaster();
const place = new Vector2();

/** What lies under the pointer, nearest first. */
function listHits(event: PointerEvent, camera: Camera, target: Object3D | null) {
  if (!target || !(event.target instanceof HTMLElement)) return [];
  const { left, top, width, height } = event.target.getBoundingClientRect();
  place.set(((event.clientX - left) / width) * 2 - 1, 1 - ((event.clientY - top) / height) * 2);
  ray.setFromCamera(place, camera);
  return ray.intersectObject(target);
}

export const isHit = (event: PointerEvent, camera: Camera, target: Object3D | null) =>
  listHits(event, camera, target).length > 0;

/** Marks an object of the scene as an item. */
export interface ItemTag {
  itemId: string;
  ownerId: UserId;
}

/** The nearest item of this player under the pointer. */
export function findItemOf(
  playerId: UserId,
  event: PointerEvent,
  camera: Camera,
  items: Object3D | null,
): string | null {
  for (const { object } of listHits(event, camera, items)) {
    const { itemId, ownerId }: Partial<ItemTag> = object.userData;
    if (itemId && ownerId === playerId) return itemId;
  }
  return null;
}
