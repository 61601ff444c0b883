export const nowPlayingSlotId = 'app-header-now-playing';

/** Place of the now-playing bar on pages without a header. */
export function NowPlayingSlot({ className }: { className?: string }) {
  return <div id={nowPlayingSlotId} className={className} />;
}
