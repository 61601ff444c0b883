/*
 * Draws a picture from the asset manager into a canvas of its own. A copy that is already in
 * memory is drawn at once, and the loaded one follows only if it is a different canvas.
 */
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { loadImageCanvas, peekImageCanvas } from '#media/assetManager.ts';

interface AssetCanvasImageProps {
  assetKey: string;
  alt?: string;
  className?: string;
  style?: CSSProperties;
  draggable?: boolean;
}

/**
 * Setting the size also clears the target, so it has to happen before drawing.
 */
function copyPicture(source: HTMLCanvasElement, target: HTMLCanvasElement) {
  target.width = source.width;
  target.height = source.height;
  target.getContext('2d')?.drawImage(source, 0, 0);
}

export function AssetCanvasImage({
  assetKey,
  alt = '',
  className,
  style,
  draggable = false,
}: AssetCanvasImageProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null);

  // A layout effect runs before the browser paints, so a picture in memory appears without an
  // empty frame.
  useLayoutEffect(() => {
    const canvas = canvasRef.current;
    if (!canvas) return;
    let isCurrent = true;
    const ready = peekImageCanvas(assetKey);
    if (ready) copyPicture(ready, canvas);
    loadImageCanvas(assetKey)
      .then((loaded) => {
        if (isCurrent && loaded !== ready) copyPicture(loaded, canvas);
      })
      // The canvas keeps its content when the picture cannot be loaded.
      .catch(() => {});
    // Keeps a slow load of the previous key from drawing over the new picture.
    return () => {
      isCurrent = false;
    };
  }, [assetKey]);

  return (
    <canvas
      ref={canvasRef}
      className={className}
      style={style}
      draggable={draggable}
      {...(alt ? { role: 'img', 'aria-label': alt } : { 'aria-hidden': true })}
    />
  );
}
