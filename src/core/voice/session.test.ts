// @vitest-environment jsdom
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { VoiceJoinAck } from '#rules/records/voice.ts';
import { settingsStore } from '../settings/store.ts';
import * as voice from './session.ts';
import { voiceStore } from './store.ts';

/**
 * Fake socket shared by the tests: emitting on it plays the server's part, while `sent` collects
 * what the page sends.
 */
const line = Object.assign(new EventEmitter(), {
  connected: true,
  /** Events that the page sent, with their payloads. */
  sent: [] as [string, object][],
  answer: async (): Promise<VoiceJoinAck | null> => ({ participants: [sara] }),
});
// Vitest moves this call above the imports, so `line` may be read only inside the inner functions,
// not while the factory itself runs.
vi.mock('../channel.ts', () => {
  const send = (event: string, message: object) => {
    line.sent.push([event, message]);
  };
  // Requests with an acknowledgement are recorded like other messages and answered by
  // `line.answer`, which a test can replace.
  const ask = (event: string, message: object) => {
    send(event, message);
    return line.answer();
  };
  return {
    getSocket: () => ({
      on: line.on.bind(line),
      off: line.off.bind(line),
      emit: send,
      timeout: () => ({ emitWithAck: ask }),
      // A getter, so that a socket obtained earlier also sees the connection drop.
      get connected() {
        return line.connected;
      },
    }),
  };
});

const person = (userUuid: string, userId: string) => ({ userUuid, userId, avatarUrl: null });
/**
 * Sorted by `userId`, "2" puts this user behind Sara with "1".
 */
const me = person('me', '2');
const sara = { ...person('sara', '1'), isMuted: true, isDeafened: false };
/**
 * Empties the record, so the next call sees newer messages only.
 */
const sentNames = () => line.sent.splice(0).map(([event]) => event.replace('voice:', ''));
const state = () => voiceStore.getState();
/**
 * A timer runs after the pending promise callbacks, so joining or opening the microphone has
 * finished by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

class Track extends EventTarget {
  /**
   * Not "live" until `getUserMedia` hands the track out, so the check after each test also holds
   * where no microphone was opened.
   */
  readyState = 'closed';
  enabled = true;
  stop() {
    this.readyState = 'ended';
  }
}
let track: Track;
let getUserMedia: () => Promise<object>;

// Each test begins in the room, joined and muted, with the messages of joining already cleared.
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal(
    'RTCPeerConnection',
    class extends EventTarget {
      /**
       * The UUID "me" sorts before the others, so this page would make the offers and fails here.
       * `addVoicePeer` catches the error, and participants are listed without a peer connection.
       */
      addTransceiver() {
        throw new Error('No peers in this browser.');
      }
    },
  );
  track = new Track();
  getUserMedia = async () => {
    track.readyState = 'live';
    return { getTracks: () => [track], getAudioTracks: () => [track] };
  };
  // Looks up `getUserMedia` at each call, so a test can replace it after joining.
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: () => getUserMedia() } });
  voice.joinVoice('room', 'token', me);
  await settle();
  line.sent = [];
});
afterEach(() => {
  // Leaving must remove all listeners from the socket and stop the microphone, whatever state the
  // test ended in; both are checked below.
  voice.leaveVoice();
  Object.assign(line, { connected: true, answer: async () => ({ participants: [sara] }) });
  expect(line.eventNames()).toEqual([]);
  expect(track.readyState).not.toBe('live');
});

async function talk() {
  voice.setMuted(false);
  await settle();
}

it('joins muted, with everybody in order, and only once', async () => {
  expect(state()).toMatchObject({ status: 'joined', isMuted: true, participants: [sara, me] });
  // Repeats the join of `beforeEach`; the empty record at the end shows that nothing was sent for
  // it.
  voice.joinVoice('room', 'token', me);
  // Added last but sorted first, because his `userId` is "0".
  line.emit('voice:user-joined', { roomId: 'room', user: { ...sara, userUuid: 'reza', userId: '0' } });
  // The message belongs to another room, so this participant must not appear.
  line.emit('voice:user-joined', { roomId: 'elsewhere', user: { ...sara, userUuid: 'omid' } });
  line.emit('voice:deafened-state', { roomId: 'room', userId: 'sara', isDeafened: true });
  expect(state().participants.map(({ userUuid }) => userUuid)).toEqual(['reza', 'sara', 'me']);
  expect(state().participants[1]?.isDeafened).toBe(true);
  line.emit('voice:user-left', { roomId: 'room', userId: 'sara' });
  expect(state().participants).toHaveLength(2);
  expect(sentNames()).toEqual([]);
});

it.each<[string, () => Promise<VoiceJoinAck | null>, string]>([
  ['no answer', () => Promise.reject(new Error('timeout')), 'پاسخی برای اتصال به گفت‌وگوی صوتی دریافت نشد.'],
  ['a refusal', async () => ({ error: 'این بازی گفت‌وگوی صوتی ندارد.' }), 'این بازی گفت‌وگوی صوتی ندارد.'],
  ['an empty answer', async () => null, 'اتصال به گفت‌وگوی صوتی ناموفق بود.'],
])('shows %s and can try again', async (_what, answer, error) => {
  // Leaves the room joined in `beforeEach`, which accounts for the first "leave" below; the last
  // one follows the failed join.
  voice.leaveVoice();
  line.answer = answer;
  voice.joinVoice('room', 'token', me);
  await settle();
  expect(state()).toMatchObject({ status: 'failed', error, participants: [] });
  expect(sentNames()).toEqual(['leave', 'join', 'leave']);
  line.answer = async () => ({ participants: [] });
  // Uses the room, token and user of the failed attempt.
  voice.retryConnection();
  await settle();
  expect(state()).toMatchObject({ status: 'joined', error: null, participants: [me] });
});

it('talks while the button is held, and not in a hidden page', async () => {
  await talk();
  expect(track.enabled).toBe(true);
  voice.setMuted(true);
  // Muting takes effect at once, without waiting for a promise.
  expect(track.enabled).toBe(false);
  await talk();
  // The page counts as hidden for a single read, after which the real value returns.
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(state()).toMatchObject({ isMuted: true, currentUser: { isMuted: true } });
  const states = line.sent.map(([, message]) => message);
  // Press, release, press and the hidden page, each told to the server.
  expect(states).toMatchObject([false, true, false, true].map((isMuted) => ({ isMuted })));
});

it('is marked as talking before the first sound', async () => {
  let marks = 0;
  // Notes how many messages had been sent when the track was switched on. The switch to false on
  // opening is ignored.
  Object.defineProperty(track, 'enabled', {
    set(isOn: boolean) {
      if (isOn) marks = line.sent.length;
    },
  });
  await talk();
  // Exactly the one message about unmuting came before the sound.
  expect(marks).toBe(1);
});

it.each<[string, () => Promise<object>, string]>([
  [
    'a refused',
    () => Promise.reject(new DOMException('', 'NotAllowedError')),
    'دسترسی میکروفن را در تنظیمات',
  ],
  ['a missing', () => Promise.reject(new DOMException('', 'NotFoundError')), 'میکروفنی پیدا نشد'],
  ['a broken', () => Promise.reject(new Error('?')), 'میکروفن آماده نشد'],
])('explains %s microphone', async (_what, open, text) => {
  getUserMedia = open;
  await talk();
  // The press had already unmuted the user, so a failure must take that back.
  expect(state().isMuted).toBe(true);
  expect(state().error).toContain(text);
});

it('closes a microphone that opens after the room was left', async () => {
  let open = () => {};
  const opened = new Promise<void>((resolve) => {
    open = resolve;
  });
  // Keeps the working version, which makes the track live only once `open` is called, as if a
  // permission prompt were still showing.
  const media = getUserMedia;
  getUserMedia = () => opened.then(media);
  await talk();
  voice.leaveVoice();
  open();
  await settle();
  // `openMicrophone` finds its user gone, stops the new track and throws an AbortError, which must
  // not reach the user as an error.
  expect(track.readyState).toBe('ended');
  expect(state()).toMatchObject({ status: 'idle', error: null });
});

it('tells when the microphone is unplugged', async () => {
  await talk();
  track.stop();
  // Calling `stop` fires no event, here as in browsers, so the test sends the one that an
  // unplugged device causes.
  track.dispatchEvent(new Event('ended'));
  expect(state()).toMatchObject({
    isMuted: true,
    error: expect.stringContaining('ارتباط با میکروفن قطع شد'),
  });
});

it('comes back with the line', async () => {
  await talk();
  // The flag changes before the event, so that listeners already find the line closed.
  line.connected = false;
  line.emit('disconnect');
  expect(state()).toMatchObject({ status: 'joining', participants: [], isMuted: true });
  expect(track.readyState).toBe('ended');
  // A failed attempt to reconnect shows as a failure, yet the next "connect" joins again without a
  // retry by the user.
  line.emit('connect_error');
  expect(state().status).toBe('failed');
  line.connected = true;
  line.emit('connect');
  await settle();
  expect(state()).toMatchObject({ status: 'joined', participants: [sara, me] });
});

it('falls silent for a newer page of the user, until he wants to talk here', async () => {
  await talk();
  line.emit('voice:replaced', { roomId: 'room' });
  // Failed without an error text: another page took over, and nothing went wrong.
  expect(state()).toMatchObject({ status: 'failed', participants: [], isMuted: true, error: null });
  expect(track.readyState).toBe('ended');
  // A lost connection gives it no right to push out the newer page.
  line.emit('disconnect');
  line.emit('connect');
  await settle();
  expect(state()).toMatchObject({ status: 'failed', participants: [] });
  // Only the user's own wish brings this page back.
  voice.retryConnection();
  await settle();
  expect(state()).toMatchObject({ status: 'joined', participants: [sara, me] });
});

it('joins again when a newer page of the user has left', async () => {
  await talk();
  // Drops the message sent by talking, so that the list below begins with the departure.
  line.sent = [];
  line.emit('voice:user-left', { roomId: 'room', userId: 'me' });
  await settle();
  expect(state()).toMatchObject({ status: 'joined', participants: [sara, me], isMuted: true });
  // The page mutes itself first, then joins and tells the server both of its states afresh.
  expect(sentNames()).toEqual(['mute-state', 'join', 'mute-state', 'deafened-state']);
});

it('deafens the user exactly while the volume is 0', () => {
  const { setVoiceVolume } = settingsStore.getState();
  // Only the steps to 0 and away from it count: 0 deafens, 10 undoes it, while 50 and 100 send
  // nothing.
  for (const volume of [50, 0, 10, 100]) setVoiceVolume(volume);
  expect(line.sent).toEqual(
    [true, false].map((isDeafened) => ['voice:deafened-state', { roomId: 'room', isDeafened }]),
  );
  // The user's own entry in the list follows as well.
  expect(state().participants[1]).toMatchObject({ userUuid: 'me', isDeafened: false });
});
