// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { toastStore } from '#core/messages/toastStore.ts';
import { createVoiceNoteRecorder, type VoiceNoteRecorder } from './recorder.ts';

/**
 * Takes the place of MediaRecorder, which jsdom lacks, with just enough behaviour to start, stop
 * and deliver one piece of sound.
 */
class FakeRecorder extends EventTarget {
  /**
   * Accepts a single type, so a recorder that didn't ask what is supported would fail here.
   */
  static isTypeSupported = (type: string) => type === 'audio/mp4';
  state = 'inactive';
  mimeType = 'audio/mp4';
  ondataavailable: (event: { data: Blob }) => void = () => {};
  onstop = () => {};
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    // Browsers report both later.
    setTimeout(() => {
      // The data comes before the stop event, as in browsers, so the note is complete when onstop
      // runs.
      this.ondataavailable({ data: new Blob(['sound']) });
      this.onstop();
    });
  }
}

/**
 * Shared by all tests. Its stop mock shows whether the microphone was released.
 */
const track = { stop: vi.fn(), kind: 'audio' };
const openMicrophone = vi.fn();
const send = vi.fn();
let recorder: VoiceNoteRecorder;

/**
 * A plain event with the two fields assigned is enough, sent to the window because the finger may
 * leave the button.
 */
const point = (type: string, clientX: number, pointerId = 1) =>
  window.dispatchEvent(Object.assign(new Event(type), { clientX, pointerId }));
/**
 * The async variant also lets promises settle between the timers.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const lastToast = () => toastStore.getState().toasts.at(-1)?.message;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('MediaRecorder', FakeRecorder);
  vi.stubGlobal('isSecureContext', true);
  Object.defineProperty(navigator, 'mediaDevices', {
    value: { getUserMedia: openMicrophone },
    configurable: true,
  });
  openMicrophone.mockReset().mockResolvedValue({ getTracks: () => [track] });
  // Clears recorded calls only; the microphone's result set just above stays.
  vi.clearAllMocks();
  toastStore.setState({ toasts: [] });
  recorder = createVoiceNoteRecorder(send);
});
afterEach(() => {
  // Ends a recording that a test left running, while the timers are still fake.
  recorder.abandon();
  vi.useRealTimers();
});

// The columns are the seconds held, the positions moved to, the length sent or null, and the
// toast. From 200 to 120 is 80 px, enough to discard; going back to 190 leaves 10 px and the note
// is sent.
test.each<[string, number, number[], number | null, string | undefined]>([
  ['is sent', 2, [], 2, undefined],
  ['is too short', 0.5, [], null, 'ویس خیلی کوتاه بود.'],
  ['is discarded after a slide to the left', 2, [120], null, undefined],
  ['is sent after a slide there and back', 2, [120, 190], 2, undefined],
])('a note %s', async (_name, seconds, moves, sent, toast) => {
  await recorder.start({ clientX: 200, pointerId: 1 });
  await wait(seconds);
  for (const x of moves) point('pointermove', x);
  // Another finger changes nothing.
  point('pointermove', 0, 2);
  point('pointerup', 0, 2);
  point('pointerup', 200);
  // Gives the fake's delayed data and stop events time to arrive.
  await wait(0.01);
  expect(send.mock.calls.map(([note, length]) => [note.type, Math.round(length)])).toEqual(
    sent === null ? [] : [['audio/mp4', sent]],
  );
  expect(lastToast()).toBe(toast);
  expect(track.stop).toHaveBeenCalled();
  expect(recorder.store.getState().recording).toBeNull();
});

// From 88, position 17 is 71 px away and keeps the note, while 16 is 72 and arms the discarding.
// From 66 there is no room for that, so 58 px, at position 8, are enough.
test.each([
  ['72 px', 88, 17, 16],
  ['less near the edge of the screen', 66, 9, 8],
])('it takes %s to discard a note', async (_name, start, kept, discarded) => {
  await recorder.start({ clientX: start, pointerId: 1 });
  const isArmedAt = (x: number) => {
    point('pointermove', x);
    return recorder.store.getState().recording?.cancelArmed;
  };
  expect([isArmedAt(kept), isArmedAt(discarded)]).toEqual([false, true]);
});

it('ends by itself after three minutes', async () => {
  await recorder.start({ clientX: 200, pointerId: 1 });
  // Longer than the limit and without letting go, so only the recorder itself can have ended the
  // note at 180 seconds.
  await wait(200);
  expect(send).toHaveBeenCalledExactlyOnceWith(expect.any(Blob), 180);
});

it('records nothing if the button is let go before the microphone opens', async () => {
  let open = (_: object) => {};
  // The promise stays open until the test calls `open`, which holds the recorder in the moment
  // before it has a microphone.
  openMicrophone.mockReturnValue(new Promise((resolve) => (open = resolve)));
  // Not awaited yet, as it can't finish before the microphone opens.
  const starting = recorder.start({ clientX: 200, pointerId: 1 });
  point('pointerup', 200);
  open({ getTracks: () => [track] });
  await starting;
  expect(lastToast()).toContain('میکروفون آماده است');
  // The microphone opened after the finger had gone, so it has to be closed again at once.
  expect(track.stop).toHaveBeenCalled();
  // The next press works.
  openMicrophone.mockResolvedValue({ getTracks: () => [track] });
  await recorder.start({ clientX: 200, pointerId: 1 });
  expect(recorder.store.getState().recording).not.toBeNull();
});

it('sends nothing once it was abandoned', async () => {
  await recorder.start({ clientX: 200, pointerId: 1 });
  await wait(2);
  recorder.abandon();
  // Long enough for late events of the stopped recorder to arrive, which must not send the note
  // after all.
  await wait(1);
  expect(send).not.toHaveBeenCalled();
  expect(track.stop).toHaveBeenCalled();
});

// A refusal is final, so it is asked once. A busy microphone is tried again without sound filters,
// which makes two.
test.each([
  ['NotAllowedError', 1, 'اجازه میکروفون داده نشده'],
  ['NotReadableError', 2, 'در حال استفاده'],
])('%s: asks %i times for the microphone', async (name, times, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Rejects every request, so the second attempt fails too and its error decides the text.
  openMicrophone.mockRejectedValue(new DOMException('', name));
  await recorder.start({ clientX: 200, pointerId: 1 });
  expect(openMicrophone).toHaveBeenCalledTimes(times);
  expect(lastToast()).toContain(text);
});
