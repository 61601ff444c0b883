import type { Socket } from 'socket.io-client';
import type { VoiceParticipant, VoiceSignal } from '#runtime/rules/records/voice.ts';
import { type SocketEventName, socketEvents } from '#runtime/rules/socketEvents.ts';
import { playPcmFrame, stopPcmPlayback } from './framePlayback.ts';
import { addVoicePeer, isPeerPlaybackReady, receiveVoiceSignal, removeVoicePeer } from './mesh.ts';
import { changeParticipant, putParticipant, removeParticipant } from './participants.ts';
import { voiceStore } from './store.ts';
import { getVoiceAudioContext } from './voiceAudio.ts';

const isSelf = (userUuid: string) => voiceStore.getState().currentUser?.userUuid === userUuid;
const hasFailed = () => voiceStore.getState().status === 'failed';

function welcome({ user }: { user: VoiceParticipant }) {
  if (hasFailed() || isSelf(user.userUuid)) return;
  addVoicePeer(user.userUuid);
  putParticipant(user);
}

function dismiss({ userId }: { userId: string }) {
  removeVoicePeer(userId);
  stopPcmPlayback(userId);
  removeParticipant(userId);
}

function takeMuteState({ isMuted, userId }: { userId: string; isMuted: boolean }) {
  if (!isSelf(userId)) changeParticipant(userId, { isMuted });
}

function takeDeafenedState({ isDeafened, userId }: { userId: string; isDeafened: boolean }) {
  if (!isSelf(userId)) changeParticipant(userId, { isDeafened });
}

function takeSignal({ fromUserId, ...signal }: VoiceSignal & { fromUserId: string }) {
  if (!hasFailed() && !isSelf(fromUserId)) receiveVoiceSignal(fromUserId, signal);
}

function takeFrame({ data, userId }: { userId: string; data: ArrayBuffer }) {
  const { currentUser, status } = voiceStore.getState();
  if (status !== 'joined' || currentUser?.isDeafened || isSelf(userId) || isPeerPlaybackReady(userId)) return;
  const context = getVoiceAudioContext();
  if (context?.state === 'running') playPcmFrame(context, userId, data);
}

/** Hears the other members until the returned function is called. */
export function listenToRoom(socket: Socket): () => void {
  const stops: (() => void)[] = [];
  const listen = <Message>(event: SocketEventName, handle: (message: Message) => void) => {
    const take = (message: Message & { roomId: string }) => {
      if (message.roomId === voiceStore.getState().roomId) handle(message);
    };
    socket.on<string>(event, take);
    stops.push(() => socket.off(event, take));
  };
  listen(socketEvents.voiceUserJoined, welcome);
  listen(socketEvents.voiceUserLeft, dismiss);
  listen(socketEvents.voiceMuteState, takeMuteState);
  listen(socketEvents.voiceDeafenedState, takeDeafenedState);
  listen(socketEvents.voiceSignal, takeSignal);
  listen(socketEvents.voiceFrame, takeFrame);
  return () => {
    for (const stop of stops) stop();
  };
}
