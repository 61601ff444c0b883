/*
 * Draws the small SVGs of a message: ticks, the reply arrow and the bubble's tail. The icons share
 * one stroke component that takes the colour of the surrounding text, while the tail takes its
 * colours from the bubble's side.
 */
import { chatBubbleColors } from './bubbleColors.ts';

/**
 * With a label the icon is announced as an image; without one it is hidden from screen readers.
 */
function StrokeIcon({ size, path, label }: { size: number; path: string; label?: string }) {
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={2.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      role="img"
      aria-label={label}
      aria-hidden={label === undefined}
    >
      <path d={path} />
    </svg>
  );
}

export const SentTickIcon = () => <StrokeIcon size={16} path="M5 12.5l4.5 4.5L19 7" label="ارسال شده" />;

export const SeenTickIcon = () => (
  <StrokeIcon size={16} path="M2 12.5L6.5 17 16 7M11.5 16l1 1L22 7" label="دیده شده" />
);

export const ReplyArrowIcon = () => <StrokeIcon size={22} path="M9 6L4 11l5 5M4 11h9a7 7 0 0 1 7 7v1" />;

/** Covers the bubble's border, whose middle is 1.2 units from the left. */
export function BubbleTail({ isMine }: { isMine: boolean }) {
  // One path serves both sides, mirrored for the other's bubble. The 12 by 28 box is stretched to
  // 10 by 40 pixels, so the border needs a non-scaling stroke to stay 2 pixels wide.
  const colors = isMine ? chatBubbleColors.mine : chatBubbleColors.other;
  return (
    <svg
      viewBox="0 0 12 28"
      width={10}
      height={40}
      preserveAspectRatio="none"
      className={`absolute bottom-1.5 ${isMine ? '-right-2.5' : '-left-2.5 -scale-x-100'}`}
      aria-hidden="true"
    >
      <path d="M0 6h1.2L10.8 24.5 1.2 27H0z" fill={colors.tailFill} />
      <path
        d="M1.2 6L10.8 24.5 1.2 27"
        fill="none"
        stroke={colors.border}
        strokeWidth={2}
        strokeLinejoin="round"
        strokeLinecap="round"
        vectorEffect="non-scaling-stroke"
      />
    </svg>
  );
}
