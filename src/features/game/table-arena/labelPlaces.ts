export interface Bounds {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export interface LabelBox {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** A label over a player's head, before it has its place. */
export interface WantedLabel {
  /** Where the middle of its lower edge should be, in pixels. */
  x: number;
  y: number;
  /** Where its upper edge should be when there is no room above the head, so that the face stays free. */
  chinY: number;
  width: number;
  height: number;
  /** It has a button, so no other one may cover it. */
  isTarget: boolean;
}

const gap = 8;

const clamp = (value: number, least: number, most: number) =>
  Math.min(Math.max(least, most), Math.max(least, value));

const isApart = (a: LabelBox, b: LabelBox) =>
  a.left + a.width + gap <= b.left ||
  b.left + b.width + gap <= a.left ||
  a.top + a.height + gap <= b.top ||
  b.top + b.height + gap <= a.top;

/** The free place nearest to the wanted one; null when there is none. */
function findFreePlace(box: LabelBox, placed: readonly LabelBox[], bounds: Bounds): LabelBox | null {
  const { height, width } = box;
  const lefts = [
    box.left,
    ...placed.flatMap((other) => [other.left + other.width + gap, other.left - width - gap]),
  ];
  const tops = [
    box.top,
    ...placed.flatMap((other) => [other.top + other.height + gap, other.top - height - gap]),
  ];
  const candidates = lefts
    .filter((left) => left >= bounds.left && left + width <= bounds.right)
    .flatMap((left) =>
      tops
        .filter((top) => top >= bounds.top && top + height <= bounds.bottom)
        .map((top) => ({ ...box, left, top })),
    );
  const distanceTo = ({ left, top }: LabelBox) => Math.hypot(left - box.left, top - box.top);
  candidates.sort((a, b) => distanceTo(a) - distanceTo(b));
  return candidates.find((candidate) => placed.every((other) => isApart(candidate, other))) ?? null;
}

/** Spreads labels that find no free place over the whole width. */
function spread(boxes: LabelBox[], bounds: Bounds) {
  const step = (bounds.right - bounds.left) / boxes.length;
  for (const [index, box] of [...boxes].sort((a, b) => a.left - b.left).entries()) {
    box.left = bounds.left + step * (index + 0.5) - box.width / 2;
  }
}

/** Places labels inside the bounds; those with a button do not overlap. */
export function placeLabels(labels: readonly WantedLabel[], bounds: Bounds): LabelBox[] {
  const targets: LabelBox[] = [];
  let isCrowded = false;
  const boxes = labels.map(({ chinY, height, isTarget, width, x, y }) => {
    const own: LabelBox = {
      left: clamp(x - width / 2, bounds.left, bounds.right - width),
      top: clamp(y - height < bounds.top ? chinY : y - height, bounds.top, bounds.bottom - height),
      width,
      height,
    };
    if (!isTarget) return own;
    const free = findFreePlace(own, targets, bounds);
    isCrowded ||= free === null;
    const box = free ?? own;
    targets.push(box);
    return box;
  });
  if (isCrowded) spread(targets, bounds);
  return boxes;
}
