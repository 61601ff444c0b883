/*
 * Draws a plus button that leads to the shop. The link handles press, sound and navigation, so the
 * 3D button inside is a plain div and no control is nested in another.
 */
import { Link } from 'react-router';
import { playClickSound } from '../buttons/clickSound.ts';
import { IconButton3D } from '../buttons/IconButton3D.tsx';
import { sinkWhilePressed } from '../buttons/press.ts';
import { plusIconUrl } from '../pictures/pictures.ts';

/** The plus at the end of a counter. */
export function ShopLink() {
  return (
    <Link
      to="/shop"
      aria-label="رفتن به فروشگاه"
      className="press hit-area absolute right-0 z-1"
      onPointerDown={sinkWhilePressed}
      onClick={playClickSound}
    >
      <IconButton3D as="div" icon={plusIconUrl} size={28} />
    </Link>
  );
}
