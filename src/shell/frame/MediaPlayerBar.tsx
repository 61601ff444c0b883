/*
 * Draws the state of chatMediaPlayerStore as a bar with picture, play button, times and seek
 * track, and passes the user's actions back to the store's own functions. It keeps no state, so
 * the bar in the header and the one in a page's slot show the same playback.
 */
import { useStore } from 'zustand';
import { CHAT_MEDIA_BAR_HEIGHT, chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { getThumbnailUrl } from '#core/hostMedia.ts';
import { seekSlider } from '#ui/fields/seekSlider.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { PlayerIcon } from '#ui/pictures/PlayerIcon.tsx';
import { micIconUrl } from '#ui/pictures/pictures.ts';
import { formatMediaClock } from '#ui/text/format.ts';

/** Player for the current voice note or song, on every page. */
export function MediaPlayerBar({ className }: { className?: string }) {
  // Subscribes to the whole store, because the clock and the track have to follow each change of
  // the position.
  const player = useStore(chatMediaPlayerStore);
  // No URL means nothing is loaded, so the bar takes up no height.
  if (!player.url) return null;
  // Percentage for the width of the track: 30 s of 120 s gives 25. A duration that is zero or NaN
  // fails the comparison and gives 0 instead of a division, and a position past the end is capped
  // at 100.
  const played = player.duration > 0 ? Math.min(100, (player.currentTime / player.duration) * 100) : 0;

  // The cover wins over the icon for the kind of media. The seek handlers sit on the full-height
  // wrapper rather than on the thin track, which makes it easier to hit.
  return (
    <div
      dir="ltr"
      className={joinClasses('flex items-center gap-2 px-3 text-xs font-bold text-white', className)}
      style={{ height: CHAT_MEDIA_BAR_HEIGHT }}
    >
      <div className="grid size-9 shrink-0 place-items-center overflow-hidden rounded-lg bg-linear-to-br from-sky-400 to-blue-700">
        {player.coverUrl ? (
          <HostMediaImage
            src={getThumbnailUrl(player.coverUrl, 160, 160, 60)}
            className="size-full object-cover"
          />
        ) : player.kind === 'voice' ? (
          <AssetImage src={micIconUrl} className="size-5" />
        ) : (
          <PlayerIcon name="note" />
        )}
      </div>
      <button
        type="button"
        aria-label={player.isPlaying ? 'توقف' : 'پخش'}
        className="hit-area relative grid size-8 shrink-0 place-items-center rounded-full bg-white text-deep"
        onClick={player.toggle}
      >
        <PlayerIcon name={player.isPlaying ? 'pause' : 'play'} />
      </button>
      <span>{formatMediaClock(player.currentTime)}</span>
      <div
        {...seekSlider({ ...player, onSeek: player.seek })}
        className="flex h-full flex-1 cursor-pointer touch-none items-center"
      >
        <span className="h-1.5 w-full overflow-hidden rounded-full bg-white/30">
          <span className="block h-full rounded-full bg-white" style={{ width: `${played}%` }} />
        </span>
      </div>
      <span>{formatMediaClock(player.duration)}</span>
      <button
        type="button"
        aria-label="بستن"
        className="hit-area relative grid size-6 shrink-0 place-items-center rounded-full bg-white/20"
        onClick={player.dismiss}
      >
        <PlayerIcon name="close" />
      </button>
    </div>
  );
}
