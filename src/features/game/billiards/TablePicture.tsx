import { useEffect, useRef } from 'react';
import { loadImageCanvas } from '#media/assetManager.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const tableUrl = gameMediaUrl('src/features/game/billiards/download/walnut-table.webp');
/** Of the table's corners, as a fraction of its width. */
const cornerRadius = 0.075;

/** The table. Its corners are cut once: rounded by CSS, they would take most of the time of every frame. */
export function TablePicture() {
  const ref = useRef<HTMLCanvasElement>(null);

  useEffect(() => {
    loadImageCanvas(tableUrl)
      .then((picture) => {
        const canvas = ref.current;
        const context = canvas?.getContext('2d');
        if (!canvas || !context) return;
        const { height, width } = picture;
        Object.assign(canvas, { width, height });
        context.roundRect(0, 0, width, height, cornerRadius * width);
        context.clip();
        context.drawImage(picture, 0, 0);
      })
      // The game can be played without the picture.
      .catch(() => {});
  }, []);

  return <canvas ref={ref} className="billiards-picture" aria-hidden />;
}
