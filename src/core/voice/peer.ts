/*
 * Negotiates a WebRTC audio connection with one participant and tracks whether sound really
 * arrives in each direction. Signals come in through `receive`, and those that change the
 * negotiation run one at a time in a promise queue; replies leave through `send`. The offerer
 * creates the audio transceiver and the other side adopts the one that the offer brings. Each side
 * reports when it starts or stops hearing the other, which decides whether frames over the socket
 * are still needed.
 */
import type { VoiceSignal } from '#rules/records/voice.ts';
import { getMicrophoneTrack } from './microphone.ts';
import { createSpeaker } from './speaker.ts';

declare global {
  interface RTCRtpReceiver {
    /** Seconds; the older name of `jitterBufferTarget` in some browsers. */
    playoutDelayHint?: number;
  }
}

const configuredServers: string | undefined = import.meta.env.VITE_VOICE_ICE_SERVERS;

/** STUN servers: they tell a page its public address and relay no sound. */
const voiceIceServers = (
  configuredServers?.trim() ||
  'stun:stun.cloudflare.com:3478,stun:stun.l.google.com:19302,stun:stun1.l.google.com:19302'
)
  .split(',')
  .map((urls) => ({ urls: urls.trim() }));

/** Jitter buffer: long enough for a mobile network, short enough for a conversation. */
const receiverDelayMs = 200;

/** WebRTC connection to one other participant. */
export interface VoicePeer {
  receive: (signal: VoiceSignal) => void;
  /**
   * May be called repeatedly; it does nothing until both a live track and a transceiver exist.
   */
  attachMicrophone: () => void;
  /** The participant's own mark, which the server has checked. */
  setMuted: (isMuted: boolean) => void;
  /** True when we hear the participant over this connection. */
  isHeard: () => boolean;
  /** True when the participant hears us over this connection. */
  hearsUs: () => boolean;
  close: () => void;
}

interface PeerOptions {
  /** Only one side makes offers, so that they cannot collide. */
  isOfferer: boolean;
  send: (signal: VoiceSignal) => void;
}

/** Throws in browsers without WebRTC. */
export function createPeer({ isOfferer, send }: PeerOptions): VoicePeer {
  const connection = new RTCPeerConnection({ iceServers: voiceIceServers });
  const closing = new AbortController();
  const { signal: closed } = closing;
  /** ICE candidates that arrived before the remote description. */
  let heldCandidates: RTCIceCandidateInit[] = [];
  let transceiver: RTCRtpTransceiver | null = null;
  // Tail of the queue of signaling steps.
  let steps = Promise.resolve();
  // The last state told to the participant; `isHeardThere` is the last one he told us.
  let wasHeard = false;
  let isHeardThere = false;

  // `report` reads `speaker` and `isHeard`, which are not initialised yet, so the speaker may call
  // it only after its creation.
  const speaker = createSpeaker(report);
  const isConnected = () =>
    ['connected', 'completed'].includes(connection.iceConnectionState) &&
    (connection.connectionState === undefined || connection.connectionState === 'connected');
  const isHeard = () => isConnected() && speaker.isPlaying();

  /** Tells the participant whether we hear him; until then he also sends frames over the socket. */
  function report() {
    // Sends changes only: nothing until the first sound is heard, then true, and false when the
    // connection drops, so that frames resume.
    if (closed.aborted || isHeard() === wasHeard) return;
    wasHeard = !wasHeard;
    send({ kind: 'playback', ready: wasHeard });
  }

  /** Runs the signaling steps one after another. */
  function queue(step: () => Promise<void>) {
    // `closed` is checked when the step's turn comes, and the catch keeps one failed step from
    // blocking those behind it.
    steps = steps
      .then(() => (closed.aborted ? undefined : step()))
      .catch((error) => {
        if (!closed.aborted) console.warn('voice rtc signaling failed', error);
      });
  }

  function attachMicrophone() {
    const track = getMicrophoneTrack();
    if (!track || !transceiver || transceiver.sender.track === track) return;
    // Replacing the track needs no new offer, so the microphone may open long after the connection
    // is made.
    transceiver.sender.replaceTrack(track).catch((error) => {
      if (!closed.aborted) console.warn('voice rtc attach track failed', error);
    });
  }

  async function makeOffer() {
    // While an offer is unanswered none is made; the browser repeats `negotiationneeded` once the
    // state is stable, if it still applies.
    if (connection.signalingState !== 'stable') return;
    await connection.setLocalDescription(await connection.createOffer());
    send({ kind: 'offer', sdp: connection.localDescription?.sdp });
  }

  async function describeRemote(type: 'offer' | 'answer', sdp: string) {
    await connection.setRemoteDescription({ type, sdp });
    // The remote description is set by now, so `addCandidate` passes these on instead of holding
    // them again.
    const candidates = heldCandidates;
    heldCandidates = [];
    for (const candidate of candidates) await addCandidate(candidate);
  }

  async function takeOffer(sdp: string) {
    if (isOfferer && connection.signalingState !== 'stable') return;
    await describeRemote('offer', sdp);
    transceiver ??=
      connection.getTransceivers().find(({ mid, receiver }) => mid && receiver.track.kind === 'audio') ??
      null;
    // A transceiver created by a remote offer only receives; without this the answer would promise
    // no sound from us.
    if (transceiver) transceiver.direction = 'sendrecv';
    // On the answering side this is the first chance to attach a microphone that is already open.
    attachMicrophone();
    await connection.setLocalDescription(await connection.createAnswer());
    send({ kind: 'answer', sdp: connection.localDescription?.sdp });
  }

  async function takeAnswer(sdp: string) {
    // An answer without a pending offer is ignored, since the browser would reject it.
    if (connection.signalingState === 'have-local-offer') await describeRemote('answer', sdp);
  }

  async function addCandidate(candidate: RTCIceCandidateInit) {
    if (!connection.remoteDescription) heldCandidates.push(candidate);
    // A rejected candidate does no harm: there are others.
    else await connection.addIceCandidate(candidate).catch(() => {});
  }

  // Ties each listener to `closed`, so that a single abort removes them all.
  const on = <Name extends keyof RTCPeerConnectionEventMap>(
    event: Name,
    handle: (event: RTCPeerConnectionEventMap[Name]) => void,
  ) => connection.addEventListener(event, handle, { signal: closed });

  on('icecandidate', ({ candidate }) => {
    // Null marks the end of the search for candidates.
    if (!candidate) return;
    const { sdpMid, sdpMLineIndex, usernameFragment } = candidate;
    send({
      kind: 'ice',
      candidate: { candidate: candidate.candidate, sdpMid, sdpMLineIndex, usernameFragment },
    });
  });
  on('track', ({ receiver, streams, track, transceiver: incoming }) => {
    transceiver ??= incoming;
    // This property takes milliseconds, the older one seconds: 200 and 0.2.
    if ('jitterBufferTarget' in receiver) receiver.jitterBufferTarget = receiverDelayMs;
    if ('playoutDelayHint' in receiver) receiver.playoutDelayHint = receiverDelayMs / 1000;
    // The transceiver is added without a stream, so the track may arrive alone and is wrapped in
    // one.
    speaker.play(streams[0] ?? new MediaStream([track]), track);
  });
  on('iceconnectionstatechange', report);
  on('connectionstatechange', () => {
    report();
    // Restarting ICE fires `negotiationneeded`, which queues a new offer; the other side waits for
    // it.
    if (isOfferer && connection.connectionState === 'failed') connection.restartIce();
  });
  if (isOfferer) {
    // Fired after the transceiver is added below, which starts the negotiation.
    on('negotiationneeded', () => queue(makeOffer));
    transceiver = connection.addTransceiver('audio', { direction: 'sendrecv' });
  }
  attachMicrophone();

  return {
    receive({ kind, sdp, candidate, ready }) {
      // Takes effect at once, ahead of queued steps, because it does not touch the negotiation.
      if (kind === 'playback') isHeardThere = ready === true;
      else if (kind === 'offer' && sdp) queue(() => takeOffer(sdp));
      else if (kind === 'answer' && sdp) queue(() => takeAnswer(sdp));
      else if (kind === 'ice' && candidate?.candidate) {
        const { sdpMid, sdpMLineIndex, usernameFragment } = candidate;
        const known: RTCIceCandidateInit = {
          candidate: candidate.candidate,
          sdpMid: sdpMid ?? undefined,
          sdpMLineIndex: sdpMLineIndex ?? undefined,
          usernameFragment: usernameFragment ?? undefined,
        };
        queue(() => addCandidate(known));
      }
    },
    attachMicrophone,
    setMuted: speaker.setMuted,
    isHeard,
    // The participant's report alone is not enough: it may date from an earlier track or a
    // connection that has since dropped. Without a live microphone this is false.
    hearsUs() {
      const track = getMicrophoneTrack();
      return (
        track !== null &&
        isConnected() &&
        isHeardThere &&
        transceiver?.sender.track === track &&
        ['sendrecv', 'sendonly'].includes(transceiver.currentDirection ?? '')
      );
    },
    close() {
      // Aborting comes first, so that closing the connection and the speaker sends no report and
      // waiting steps are skipped.
      closing.abort();
      connection.close();
      speaker.close();
    },
  };
}
