interface Size {
  width: number;
  height: number;
}

/** Whether a point lies outside a picture that is displayed with `object-fit: contain`. */
export function isBesidePicture(
  { x, y }: { x: number; y: number },
  box: Size & { left: number; top: number },
  picture: Size,
): boolean {
  const scale = Math.min(box.width / picture.width, box.height / picture.height);
  return (
    Math.abs(x - box.left - box.width / 2) > (picture.width * scale) / 2 ||
    Math.abs(y - box.top - box.height / 2) > (picture.height * scale) / 2
  );
}
