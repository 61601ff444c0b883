/*
 * Turns the server's voice messages into changes to the peer connections, the frame playback and
 * the participants in the store. `listenToRoom` wraps each handler in a check of the room; the
 * handlers then sort out messages about the user himself and, where it matters, those that come
 * after a failure.
 */
import type { Socket } from 'socket.io-client';
import type { ServerMessages } from '#rules/channel/messages.ts';
import type { VoiceServerMessages } from '#rules/channel/voice.ts';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { listenToMessages } from '../channelMessages.ts';
import { playPcmFrame, stopPcmPlayback } from './framePlayback.ts';
import {
  addVoicePeer,
  isPeerPlaybackReady,
  receiveVoiceSignal,
  removeVoicePeer,
  setVoicePeerMuted,
} from './mesh.ts';
import { changeParticipant, putParticipant, removeParticipant } from './participants.ts';
import { voiceStore } from './store.ts';
import { getVoiceAudioContext } from './voiceAudio.ts';

const isSelf = (userUuid: UserId) => voiceStore.getState().currentUser?.userUuid === userUuid;
const hasFailed = () => voiceStore.getState().status === 'failed';

function welcome({ user }: VoiceServerMessages['voice:user-joined']) {
  // After a failure the list stays empty until the user joins again.
  if (hasFailed() || isSelf(user.userUuid)) return;
  // Before the mesh has started this only notes the member, who is connected when it starts.
  addVoicePeer(user.userUuid);
  putParticipant(user);
}

function dismiss({ userId }: VoiceServerMessages['voice:user-left'], rejoin: () => void) {
  // The user's own UUID means that another page of his has left, so this one may take part again.
  if (isSelf(userId)) return rejoin();
  removeVoicePeer(userId);
  // Drops sound that is still queued, which would otherwise play on after the participant has
  // gone.
  stopPcmPlayback(userId);
  removeParticipant(userId);
}

function takeMuteState({ isMuted, userId }: VoiceServerMessages['voice:mute-state']) {
  if (isSelf(userId)) return;
  setVoicePeerMuted(userId, isMuted);
  changeParticipant(userId, { isMuted });
}

function takeDeafenedState({ isDeafened, userId }: VoiceServerMessages['voice:deafened-state']) {
  if (!isSelf(userId)) changeParticipant(userId, { isDeafened });
}

function takeSignal({ fromUserId, ...signal }: VoiceServerMessages['voice:signal']) {
  // Signals are let through while still joining, because the mesh keeps them until it starts.
  if (!hasFailed() && !isSelf(fromUserId)) receiveVoiceSignal(fromUserId, signal);
}

function takeFrame({ data, userId }: VoiceServerMessages['voice:frame']) {
  const { currentUser, status } = voiceStore.getState();
  // Once the peer connection plays the talker, his frames would be heard a second time.
  if (status !== 'joined' || currentUser?.isDeafened || isSelf(userId) || isPeerPlaybackReady(userId)) return;
  const context = getVoiceAudioContext();
  // In a suspended context the clock stands still, so frames would pile up.
  if (context?.state === 'running') playPcmFrame(context, userId, data);
}

interface NewerPage {
  /** A newer page of the user takes part instead of this one. */
  onJoin: () => void;
  onLeave: () => void;
}

/** Adds the listeners for messages about the room's voice chat; returns a function that removes them. */
export function listenToRoom(socket: Socket, newerPage: NewerPage): () => void {
  const stops: (() => void)[] = [];
  function listen<Event extends keyof VoiceServerMessages>(
    event: Event,
    take: (message: ServerMessages[Event]) => void,
  ) {
    const takeOwn = (message: ServerMessages[Event]) => {
      // The room is read when the message arrives, so one for a room left meanwhile is ignored.
      if (message.roomId === voiceStore.getState().roomId) take(message);
    };
    stops.push(listenToMessages(socket, event, takeOwn));
  }
  listen(socketEvents.voiceUserJoined, welcome);
  listen(socketEvents.voiceUserLeft, (message) => dismiss(message, newerPage.onLeave));
  listen(socketEvents.voiceReplaced, newerPage.onJoin);
  listen(socketEvents.voiceMuteState, takeMuteState);
  listen(socketEvents.voiceDeafenedState, takeDeafenedState);
  listen(socketEvents.voiceSignal, takeSignal);
  listen(socketEvents.voiceFrame, takeFrame);
  // Must be called before listening anew, or messages would be handled twice.
  return () => {
    for (const stop of stops) stop();
  };
}
