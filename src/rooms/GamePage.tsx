/*
 * Shows the match for the current visitor, or a plain message when there is no session for one.
 */
import { useBlurActiveElementOnIosMount } from '#core/blurActiveElement.ts';
import { pageOnDemand } from '#ui/onDemand.tsx';
import { useRoomVisitor } from './visit/useRoomVisitor.ts';

const Match = pageOnDemand(() => import('./match/Match.tsx').then((module) => module.Match));

/** Page of a running match. */
export function GamePage() {
  const visitor = useRoomVisitor();
  useBlurActiveElementOnIosMount();
  // A new room or user changes the key, so the match is remounted and no state carries over.
  if (visitor) return <Match key={`${visitor.roomId} ${visitor.userId}`} {...visitor} />;
  return (
    <p className="m-4 rounded-2xl bg-ember p-5 text-center font-bold text-white">Missing game session.</p>
  );
}
