interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

/** Size of a picture that is displayed with `object-fit: contain`. */
function containedSize(box: Size, { height, width }: Size): Size {
  const scale = Math.min(box.width / width, box.height / height);
  return { width: width * scale, height: height * scale };
}

/** Whether a point lies outside a picture that fills its box. */
export function isBesidePicture(
  { x, y }: Point,
  box: Size & { left: number; top: number },
  picture: Size,
): boolean {
  const { height, width } = containedSize(box, picture);
  return (
    Math.abs(x - box.left - box.width / 2) > width / 2 || Math.abs(y - box.top - box.height / 2) > height / 2
  );
}

/** The nearest offset with which a zoomed picture leaves no more of its box empty than it has to. */
export function keepInBox({ x, y }: Point, box: Size, picture: Size, zoom: number): Point {
  const { height, width } = containedSize(box, picture);
  const clamp = (offset: number, room: number) => {
    const farthest = Math.max(0, -room / 2);
    return Math.min(farthest, Math.max(-farthest, offset));
  };
  return { x: clamp(x, box.width - width * zoom), y: clamp(y, box.height - height * zoom) };
}
