import { holdBackgroundMusic } from './backgroundMusic.ts';
import { createChatMediaClaim } from './chatMediaClaims.ts';

/** While a player has the floor, the app's music and all other players in chats are silent. */
export function createChatMediaFloor(onPreempt: () => void) {
  const claim = createChatMediaClaim(onPreempt);
  let holdsMusic = false;
  return {
    take: () => {
      if (!holdsMusic) holdBackgroundMusic(true);
      holdsMusic = true;
      claim.claim();
    },
    leave: () => {
      if (holdsMusic) holdBackgroundMusic(false);
      holdsMusic = false;
      claim.release();
    },
  };
}
