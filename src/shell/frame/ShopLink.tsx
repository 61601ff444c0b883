/*
 * A link to the shop drawn as a plus button, with press effect and click sound.
 */
import { Link } from 'react-router';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { plusIconUrl } from '#ui/pictures/pictures.ts';

/** The plus button of a counter, which opens the shop. */
export function ShopLink() {
  // The icon is rendered as a div because a button inside a link is invalid HTML. Its absolute
  // position needs a positioned parent, as GemCounter and XpBar have.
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
