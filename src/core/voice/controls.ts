import { loadCode } from '#media/patientLoad.ts';
import type * as Session from './session.ts';
import type { VoiceUser } from './session.ts';

/** The voice chat's code is loaded when the user first enters a room. */
let session: typeof Session | null = null;
let loading: Promise<typeof Session> | null = null;

async function loadSession(): Promise<typeof Session> {
  session = await loadCode(
    () => import('./session.ts'),
    (_failures, error) => console.warn('voice did not load', error),
  );
  return session;
}

/** Runs the actions in the order of the calls, including those made while the code is loading. */
function run(action: (loaded: typeof Session) => void) {
  if (session) return action(session);
  loading ??= loadSession();
  loading.then(action).catch((error) => {
    if (session) throw error;
    loading = null;
  });
}

/** May be called repeatedly: the same room, session and user change nothing. The user joins muted. */
export const joinVoice = (roomId: string, token: string, user: VoiceUser) =>
  run((loaded) => loaded.joinVoice(roomId, token, user));

export function leaveVoice() {
  if (loading) run((loaded) => loaded.leaveVoice());
}

/** Push to talk: call it with false while the button is held. */
export const setMuted = (muted: boolean) => session?.setMuted(muted);

/** Resumes voice playback; works in user gestures only. */
export const unlockAudio = () => session?.unlockAudio();

/** For the status "failed". */
export const retryConnection = () => session?.retryConnection();
