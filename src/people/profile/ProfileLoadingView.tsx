/*
 * Placeholder for a profile that is still loading: a pulsing level 1 castle and a text, announced
 * politely to screen readers.
 */
import { CastleView } from '#cosmetics/CastleView.tsx';
import { CastleBackdrop } from './CastleBackdrop.tsx';

export function ProfileLoadingView() {
  return (
    <div aria-busy="true" aria-live="polite">
      <CastleBackdrop className="animate-pulse">
        <CastleView level={1} hideBase celebrationMode />
      </CastleBackdrop>
      <p className="animate-pulse py-6 text-center font-bold">در حال لود اطلاعات..</p>
    </div>
  );
}
