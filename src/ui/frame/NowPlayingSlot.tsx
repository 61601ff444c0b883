export const nowPlayingSlotId = 'app-header-now-playing';

/** Where the playing message shows on pages that have no header. */
export function NowPlayingSlot({ className }: { className?: string }) {
  return <div id={nowPlayingSlotId} className={className} />;
}
