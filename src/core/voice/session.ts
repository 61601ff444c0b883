/*
 * Takes the user into a room's voice chat over the socket and out again, and keeps voiceStore in
 * step with it. joinVoice fills the store, attaches the listeners and starts enterVoice, which
 * turns the server's answer into a peer mesh and a list of participants. A new connection, a retry
 * and rejoin go through enterVoice again. Since it waits for the network, joinNumber tells it
 * whether its answer still counts. Room and socket must be set before events are sent, because
 * sendVoiceEvent drops them otherwise.
 */
import { releaseAudioUnlock } from '#media/audioUnlock.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { VoiceJoinAck, VoiceParticipant, VoiceSignal } from '#rules/records/voice.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { getSocket } from '../channel.ts';
import { settingsStore } from '../settings/store.ts';
import { canCaptureFrames, loadFrameCapture } from './frameCapture.ts';
import { setFrameVolume, stopPcmPlayback } from './framePlayback.ts';
import { setVoicePeerMuted, startVoiceMesh, stopVoiceMesh } from './mesh.ts';
import { changeOwnEntry, listParticipants } from './participants.ts';
import { listenToRoom } from './roomMessages.ts';
import { setVoiceElementVolume } from './speaker.ts';
import { idleVoice, voiceStore } from './store.ts';
import { setMuted, stopTalking } from './talk.ts';
import { closeVoiceAudioContext, prepareVoiceAudio, prepareVoiceAudioAsync } from './voiceAudio.ts';
import { connectedVoiceSocket, sendVoiceEvent, setVoiceSocket } from './voiceSocket.ts';

export type VoiceUser = Pick<VoiceParticipant, 'userUuid' | 'userId' | 'avatarUrl'>;

const VOICE_JOIN_TIMEOUT_MS = 10_000;

const noAnswerText = 'پاسخی برای اتصال به گفت‌وگوی صوتی دریافت نشد.';
const noConnectionText = 'اتصال به گفت‌وگوی صوتی برقرار نشد.';
const failedText = 'اتصال به گفت‌وگوی صوتی ناموفق بود.';
const microphoneLostText = 'ارتباط با میکروفن قطع شد. دوباره دکمهٔ میکروفن را نگه دارید.';

/** Incremented by every attempt to join and by everything that ends one. */
let joinNumber = 0;
let stopListening = () => {};

const isDeafened = () => settingsStore.getState().voiceVolume === 0;

/** Closes the microphone and all peer connections, and stops playback. */
function tearDown() {
  stopTalking();
  stopVoiceMesh();
  stopPcmPlayback();
  releaseAudioUnlock();
  closeVoiceAudioContext();
}

function sendSignal(targetUserId: UserId, signal: VoiceSignal) {
  // From now on the participant is heard over the peer connection.
  if (signal.kind === 'playback' && signal.ready) stopPcmPlayback(targetUserId);
  sendVoiceEvent(socketEvents.voiceSignal, { targetUserId, ...signal });
}

function onMicrophoneLost() {
  if (voiceStore.getState().isMuted) return;
  setMuted(true);
  voiceStore.setState({ error: microphoneLostText });
}

async function prepareAudio() {
  const context = await prepareVoiceAudioAsync();
  if (canCaptureFrames(context)) await loadFrameCapture(context);
}

async function enterVoice() {
  const line = connectedVoiceSocket();
  const { currentUser, roomId } = voiceStore.getState();
  if (!line || !currentUser || !roomId) return;
  joinNumber += 1;
  const number = joinNumber;
  voiceStore.setState({ status: 'joining', error: null });
  // A timeout rejects; the catch turns it into an answer without participants, so it ends in the
  // same branch as a refusal.
  const answer: VoiceJoinAck | null = await line
    .timeout(VOICE_JOIN_TIMEOUT_MS)
    .emitWithAck(socketEvents.voiceJoin, { roomId })
    .catch(() => ({ error: noAnswerText }));
  // Example: attempt 1 is waiting when the connection drops (2) and comes back (3). The late
  // answer to 1 then leaves the state of attempt 3 alone.
  if (number !== joinNumber) return;

  if (!answer?.participants) {
    // The server may have admitted the user although its answer came too late, so it is told that
    // he leaves.
    sendVoiceEvent(socketEvents.voiceLeave, {});
    tearDown();
    voiceStore.setState({ status: 'failed', participants: [], error: answer?.error || failedText });
    return;
  }
  const own = { ...currentUser, isMuted: true, isDeafened: isDeafened() };
  // The local entry takes the place of the server's, so that the user is listed once and is no
  // member of his own mesh.
  const others = answer.participants.filter(({ userUuid }) => userUuid !== own.userUuid);
  startVoiceMesh({
    userUuid: own.userUuid,
    memberUuids: others.map(({ userUuid }) => userUuid),
    sendSignal,
    onMicrophoneLost,
  });
  for (const { isMuted, userUuid } of others) setVoicePeerMuted(userUuid, isMuted);
  sendVoiceEvent(socketEvents.voiceMuteState, { isMuted: true });
  // applyVolume reports nothing while joining, so a volume changed in the meantime reaches the
  // server here.
  sendVoiceEvent(socketEvents.voiceDeafenedState, { isDeafened: own.isDeafened });
  voiceStore.setState({
    status: 'joined',
    currentUser: own,
    participants: listParticipants([own, ...others]),
    isMuted: true,
  });
  // Browsers block playback before the first user gesture; the next one resumes it.
  prepareAudio().catch(() => {});
}

/** A newer page of the user takes part instead of this one. */
let hasGivenWay = false;

/** The socket reconnects by itself, and the voice chat then joins again. */
function handleDisconnect() {
  if (hasGivenWay) return;
  joinNumber += 1;
  // Unlike tearDown this keeps the audio context open, and the next join reuses it.
  stopTalking();
  stopVoiceMesh();
  stopPcmPlayback();
  changeOwnEntry({ isMuted: true });
  voiceStore.setState({ status: 'joining', participants: [], isMuted: true, error: null });
}

/** Only one page of a user takes part; talking here brings the voice chat back to this one. */
function giveWay() {
  // Must come before the flag is set, since handleDisconnect returns at once when it is. rejoin
  // clears the flag first for the same reason.
  handleDisconnect();
  hasGivenWay = true;
  voiceStore.setState({ status: 'failed' });
}

function rejoin() {
  hasGivenWay = false;
  handleDisconnect();
  void enterVoice();
}

function handleConnect() {
  // After giving way, a reconnecting socket must not take the voice chat back from the newer page.
  if (!hasGivenWay) void enterVoice();
}

function failToConnect() {
  // Further connection errors leave a failed state and its message as they are. A connection that
  // succeeds later still joins through handleConnect, unless this page has given way.
  if (voiceStore.getState().status !== 'joining') return;
  voiceStore.setState({ status: 'failed', error: noConnectionText });
}

function applyVolume() {
  const { voiceVolume } = settingsStore.getState();
  setVoiceElementVolume(voiceVolume);
  setFrameVolume(voiceVolume);
  const deafened = isDeafened();
  const { currentUser, status } = voiceStore.getState();
  // Going from 80 to 40 ends here, with just the levels changed. Going from 40 to 0 continues:
  // frame playback stops and the user is marked as deafened.
  if (currentUser?.isDeafened === deafened) return;
  if (deafened) stopPcmPlayback();
  changeOwnEntry({ isDeafened: deafened });
  if (status === 'joined') sendVoiceEvent(socketEvents.voiceDeafenedState, { isDeafened: deafened });
}

function muteVoiceOnHide() {
  if (document.hidden) setMuted(true);
}
const mute = () => setMuted(true);

/** Adds the listeners for socket, settings and page, which are removed when the user leaves. */
function listen(token: string) {
  stopListening();
  hasGivenWay = false;
  const socket = getSocket(token);
  setVoiceSocket(socket);
  const stopMessages = listenToRoom(socket, { onJoin: giveWay, onLeave: rejoin });
  const stopSettings = settingsStore.subscribe((settings, before) => {
    if (settings.voiceVolume !== before.voiceVolume) applyVolume();
  });
  socket.on('connect', handleConnect);
  socket.on('disconnect', handleDisconnect);
  socket.on('connect_error', failToConnect);
  document.addEventListener('visibilitychange', muteVoiceOnHide);
  window.addEventListener('pagehide', mute);
  stopListening = () => {
    stopMessages();
    stopSettings();
    socket.off('connect', handleConnect);
    socket.off('disconnect', handleDisconnect);
    socket.off('connect_error', failToConnect);
    document.removeEventListener('visibilitychange', muteVoiceOnHide);
    window.removeEventListener('pagehide', mute);
    // From here on sendVoiceEvent drops everything, which is why leaveVoice announces the leave
    // first.
    setVoiceSocket(null);
    stopListening = () => {};
  };
}

export function joinVoice(roomId: string, token: string, { userUuid, userId, avatarUrl }: VoiceUser) {
  const voice = voiceStore.getState();
  const isSame = voice.roomId === roomId && voice.token === token;
  // Asking again for the same chat changes nothing, even after a failure; retryConnection handles
  // that case.
  if (isSame && voice.currentUser?.userUuid === userUuid) return;
  leaveVoice();
  const currentUser = { userUuid, userId, avatarUrl, isMuted: true, isDeafened: isDeafened() };
  voiceStore.setState({
    ...idleVoice,
    status: 'joining',
    roomId,
    token,
    currentUser,
    participants: [currentUser],
  });
  listen(token);
  applyVolume();
  // If the socket is not connected yet, this returns without effect and the connect event starts
  // the join.
  void enterVoice();
}

export function leaveVoice() {
  if (voiceStore.getState().status === 'idle') return;
  joinNumber += 1;
  sendVoiceEvent(socketEvents.voiceLeave, {});
  stopListening();
  tearDown();
  voiceStore.setState(idleVoice);
}

export function retryConnection() {
  const { status, token } = voiceStore.getState();
  // A failed join keeps room and token in the store, so a retry needs no arguments. listen also
  // clears hasGivenWay, which lets a page that gave way join again.
  if (status !== 'failed' || !token) return;
  voiceStore.setState({ status: 'joining', error: null });
  listen(token);
  void enterVoice();
}

/** Works in user gestures only. */
export function unlockAudio() {
  if (voiceStore.getState().status !== 'idle') prepareVoiceAudio();
}

export { setMuted };
