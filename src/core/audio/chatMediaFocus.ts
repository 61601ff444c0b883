import { holdBackgroundMusic } from './backgroundMusic.ts';
import { createChatMediaClaim } from './chatMediaClaims.ts';

/** Audio focus: while a player has it, the app's music and all other players in chats are silent. */
export function createChatMediaFocus(onPreempt: () => void) {
  const claim = createChatMediaClaim(onPreempt);
  let holdsMusic = false;
  return {
    request: () => {
      if (!holdsMusic) holdBackgroundMusic(true);
      holdsMusic = true;
      claim.claim();
    },
    release: () => {
      if (holdsMusic) holdBackgroundMusic(false);
      holdsMusic = false;
      claim.release();
    },
  };
}
