import type * as Session from './session.ts';
import type { VoiceUser } from './session.ts';

/** The voice of a room loads with the first room that the user enters. */
let session: typeof Session | null = null;
let loading: Promise<typeof Session> | null = null;

/** In the order of the calls, also of those that come while the voice loads. */
function run(action: (loaded: typeof Session) => void) {
  if (session) return action(session);
  loading ??= import('./session.ts').then((loaded) => {
    session = loaded;
    return loaded;
  });
  loading.then(action).catch((error) => {
    if (session) throw error;
    loading = null;
    console.warn('voice did not load', error);
  });
}

/** Call it as often as the facts change: the same room, session and user change nothing. The user enters muted. */
export const joinVoice = (roomId: string, token: string, user: VoiceUser) =>
  run((loaded) => loaded.joinVoice(roomId, token, user));

export function leaveVoice() {
  if (loading) run((loaded) => loaded.leaveVoice());
}

/** Push to talk: false while the button is held. */
export const setMuted = (muted: boolean) => session?.setMuted(muted);

/** Lets the voices sound; only gestures can do that. */
export const unlockAudio = () => session?.unlockAudio();

/** After the status "failed". */
export const retryConnection = () => session?.retryConnection();
