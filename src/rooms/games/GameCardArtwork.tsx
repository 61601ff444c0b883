/*
 * Places the back picture, the artwork and the frame in that order, and hands the dimmed and grey
 * states to the stylesheet as class names.
 */
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import './games.css';

interface GameCardArtworkProps {
  /** Picture behind the artwork. */
  backImage: string;
  middleImage: string;
  /** Frame with a transparent window for the artwork. */
  frontImage: string;
  /**
   * Describes the artwork alone; the back and the frame are given no text here.
   */
  alt?: string;
  /**
   * Independent of `grayscale`: both can be set, and then both classes apply.
   */
  dimmed?: boolean;
  grayscale?: boolean;
}

/** Three layers that fill their card. */
export function GameCardArtwork({
  backImage,
  middleImage,
  frontImage,
  alt = 'game artwork',
  dimmed = false,
  grayscale = false,
}: GameCardArtworkProps) {
  return (
    <span className={joinClasses('game-card-artwork', dimmed && 'is-dimmed', grayscale && 'is-grayscale')}>
      <AssetImage src={backImage} draggable={false} className="absolute inset-0 size-full" />
      <span className="game-card-window">
        <AssetImage src={middleImage} alt={alt} draggable={false} className="size-full object-cover" />
      </span>
      <AssetImage src={frontImage} draggable={false} className="absolute inset-0 size-full" />
    </span>
  );
}
