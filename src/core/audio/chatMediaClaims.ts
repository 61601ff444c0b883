/** One voice note, music message or chat video plays at a time. */
interface ChatMediaClaim {
  /** Takes the playback over from whoever has it. */
  claim: () => void;
  release: () => void;
}

let ownerPreempt: (() => void) | null = null;

/** `onPreempt` stops this player when another one takes over. */
export function createChatMediaClaim(onPreempt: () => void): ChatMediaClaim & { dispose: () => void } {
  // A function of its own, so that two players with one callback stay apart.
  const preempt = () => onPreempt();
  const release = () => {
    if (ownerPreempt === preempt) ownerPreempt = null;
  };
  return {
    claim: () => {
      const earlier = ownerPreempt;
      if (earlier === preempt) return;
      ownerPreempt = preempt;
      earlier?.();
    },
    release,
    dispose: release,
  };
}
