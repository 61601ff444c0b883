/** Lets only one voice note, music message or chat video play at a time. */
interface ChatMediaClaim {
  /** Stops the current player and makes this one the current. */
  claim: () => void;
  release: () => void;
}

let ownerPreempt: (() => void) | null = null;

/** `onPreempt` stops this player when another one takes over. */
export function createChatMediaClaim(onPreempt: () => void): ChatMediaClaim & { dispose: () => void } {
  // A new function, so that two players with the same callback can be told apart.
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
