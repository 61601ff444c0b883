/*
 * Lets one phone talk to another in a real browser whose microphone plays a recording, and
 * measures what the other phone puts out. Scripts added before the app's own count the open
 * devices and read the loudness, split into `voices` from the direct connection and `sounds` for
 * the rest, which includes speech sent over the server. Every test gets a new room from
 * `beforeEach`, while the two pages are kept, so a test that alters a page has to reload it or
 * leave a state that the next one can bear.
 */
import { fileURLToPath } from 'node:url';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { startMatch } from '#server/matches/start.ts';
import { setReady } from '#server/rooms/commands.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, launchBrowser, type Phone } from './kit/browser.ts';
import { putHand } from './kit/finger.ts';
import { boardOf, waitFor } from './kit/matchTable.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';
import { listenToSpeakers } from './kit/speakers.ts';

/**
 * Only a type: the function exists in pages that were loaded after `countOpenVoice` had been added
 * to them.
 */
declare global {
  interface Window {
    /** Number of open microphones, peer connections, audio outputs and audio contexts. */
    readOpenVoice: () => { microphones: number; connections: number; speakers: number; contexts: number };
  }
}

const speech = fileURLToPath(new URL('./media/voice-tone.wav', import.meta.url));
/** Speech has pauses: silence is certain only after this time. */
const pauseMs = 2500;
/**
 * Louder than this counts as heard, and less than a tenth of it, 0.0003, as silent. A value in
 * between passes neither check.
 */
const audible = 0.003;

let browser: Browser;
let server: TestServer;
let owner: TestPlayer;
let guest: TestPlayer;
let roomId: string;
let talker: Phone;
let listener: Phone;

/** Runs in the page before any of its scripts. */
function countOpenVoice() {
  // Playwright sends just the text of this function to the page, so it can use nothing from the
  // module around it.
  const microphones: MediaStreamTrack[] = [];
  const connections: RTCPeerConnection[] = [];
  const contexts: AudioContext[] = [];
  const { mediaDevices } = navigator;
  // Without `bind` the browser refuses the call, because the method would have lost its object.
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    const stream = await open(constraints);
    microphones.push(...stream.getTracks());
    return stream;
  };
  // The `extends` clause is evaluated before the assignment, so it still means the browser's own
  // class.
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      connections.push(this);
    }
  };
  window.AudioContext = class extends AudioContext {
    constructor(options?: AudioContextOptions) {
      super(options);
      contexts.push(this);
    }
  };
  // Nothing is ever taken out of the lists; what has been closed is filtered out at each reading.
  // Audio elements count only while they are in the document and have a stream.
  window.readOpenVoice = () => ({
    microphones: microphones.filter(({ readyState }) => readyState === 'live').length,
    connections: connections.filter(({ signalingState }) => signalingState !== 'closed').length,
    speakers: [...document.querySelectorAll('audio')].filter(({ srcObject }) => srcObject).length,
    contexts: contexts.filter(({ state }) => state !== 'closed').length,
  });
}

/**
 * Buys the subscription as a user would: the order yields the path of a payment page, and the form
 * sent there chooses to pay. The redirect is not followed, since no page is waiting for it.
 */
async function subscribe(player: TestPlayer) {
  const choice = { productType: 'subscription', productKey: 'sub_30' };
  const { body } = await player.call<{ paymentUrl: string }>('POST', '/payments/create', choice);
  const payment = { method: 'POST', body: new URLSearchParams({ choice: 'pay' }) };
  await fetch(server.url + body.paymentUrl, { ...payment, redirect: 'manual' });
}

async function openPhoneOf(player: TestPlayer): Promise<Phone> {
  // Local storage belongs to an origin, so a page of the server must be open before the settings
  // can be written.
  const phone = await openAs(browser, server, player, '/empty');
  // Turns off all sounds except voice chat.
  await phone.page.evaluate(() =>
    localStorage.setItem('nuvaro-settings', JSON.stringify({ soundVolume: 0, musicVolume: 0 })),
  );
  // Init scripts take effect from the next navigation, which is the `goto` below.
  await phone.page.addInitScript(countOpenVoice);
  await phone.page.addInitScript(listenToSpeakers);
  await phone.page.goto(`${server.url}/games`);
  return phone;
}

/** A subscriber and a friend, each with a phone. */
beforeAll(async () => {
  // The flags apply to a whole browser: they grant the microphone without a question and feed it
  // from the recording.
  [browser, server] = await Promise.all([
    launchBrowser(
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-audio-capture=${speech}`,
    ),
    startServerWithoutBots(),
  ]);
  owner = await signIn(server, '09124001001', 'آرش');
  guest = await signIn(server, '09124001002', 'سارا');
  await subscribe(owner);
  [talker, listener] = await Promise.all([openPhoneOf(owner), openPhoneOf(guest)]);
});
afterAll(async () => {
  await talker?.close();
  await listener?.close();
  await browser?.close();
  await server?.close();
});

/** Both have seats in a new room, and their phones show the home page. */
beforeEach(async () => {
  for (const phone of [talker, listener]) {
    await goTo(phone.page, '/games');
    // A lobby that is still open would take the page along when its player changes the room.
    await expect.poll(() => readOpenVoice(phone)).toMatchObject({ connections: 0 });
  }
  const games = (await owner.call<GameListItem[]>('GET', '/games?vip=false')).body;
  const gameId = games.find(({ slug }) => slug === 'tic_tac_toe')?.id;
  roomId = (await owner.call<RoomRecord>('POST', `/games/${gameId}/rooms`, {})).body.id;
  await guest.call('POST', `/rooms/${roomId}/join`, {});
});

/**
 * Reads `roomId` when called, and so enters the room of the current test.
 */
const enter = ({ page }: Phone) => goTo(page, `/rooms/${roomId}`);

const talkingMark = (page: Page) => page.getByRole('img', { name: 'Talking' });

/** Presses the talk button and holds it. */
async function talk({ page }: Phone) {
  // The pointer has to be over the button before it goes down. It stays down until the test calls
  // `mouse.up`.
  await page.getByRole('button', { name: 'Hold to talk' }).hover();
  await page.mouse.down();
  await talkingMark(page).waitFor();
}

const readLoudness = ({ page }: Phone) => page.evaluate(() => window.readLoudness());
const readOpenVoice = ({ page }: Phone) => page.evaluate(() => window.readOpenVoice());

/** Highest volume during some seconds. */
async function listen(phone: Phone) {
  // Reads about every 100 ms for 2.5 seconds, so some 25 times at most, and keeps the highest
  // values. A pause between words therefore does not pass for silence.
  const loudest = { sounds: 0, voices: 0 };
  for (const end = Date.now() + pauseMs; Date.now() < end; ) {
    const { sounds, voices } = await readLoudness(phone);
    loudest.sounds = Math.max(loudest.sounds, sounds);
    loudest.voices = Math.max(loudest.voices, voices);
    await phone.page.waitForTimeout(100);
  }
  return loudest;
}

it('carries a voice from page to page while the button is held, and ends with the room', async () => {
  await Promise.all([enter(talker), enter(listener)]);
  await talk(talker);
  await talkingMark(listener.page).waitFor();
  // The first words may come over the server.
  await waitFor('the voice of the direct connection alone', async () => {
    const { sounds, voices } = await readLoudness(listener);
    return voices > audible && sounds < audible / 10;
  });
  const heard = await listen(listener);
  expect(heard.voices).toBeGreaterThan(audible);
  // Each voice is played only once.
  expect(heard.sounds).toBeLessThan(audible / 10);

  await talker.page.mouse.up();
  await talkingMark(listener.page).waitFor({ state: 'detached' });
  // Gives sound that is still under way time to fade before silence is measured.
  await listener.page.waitForTimeout(1000);
  expect((await listen(listener)).voices).toBeLessThan(audible / 10);

  // Read after the button was released: microphone and connection stay open between two presses,
  // and only leaving the room closes them.
  const open = await readOpenVoice(talker);
  expect(open).toMatchObject({ microphones: 1, connections: 1, speakers: 1 });
  await talker.page.getByRole('button', { name: 'Back' }).click();
  await talker.page.waitForURL('**/games/*/rooms');
  const closed = { microphones: 0, connections: 0, speakers: 0 };
  // Exactly one audio context must close with the room. If there were two, one has to remain.
  await expect.poll(() => readOpenVoice(talker)).toEqual({ ...closed, contexts: open.contexts - 1 });
  // The listener has done nothing himself; his side must close because the talker left.
  await expect.poll(() => readOpenVoice(listener)).toMatchObject(closed);
});

it('hears nothing from a page that goes on talking after its mark has gone', async () => {
  await Promise.all([enter(talker), enter(listener)]);
  // Takes away the page's means of muting its microphone track, so sound goes on after the button
  // is released and the silence has to be made elsewhere.
  await talker.page.evaluate(() =>
    Object.defineProperty(MediaStreamTrack.prototype, 'enabled', { set() {} }),
  );
  // The second round shows that silencing the talker once does not keep him from being heard
  // again.
  for (const _time of ['first', 'second']) {
    await talk(talker);
    await waitFor('the voice', async () => (await readLoudness(listener)).voices > audible);
    await talker.page.mouse.up();
    await talkingMark(listener.page).waitFor({ state: 'detached' });
    await listener.page.waitForTimeout(2000);
    // Exactly zero, not just below the threshold: quiet remains of the voice would fail here.
    expect(await listen(listener)).toEqual({ sounds: 0, voices: 0 });
  }
  // Brings back the browser's own `enabled` for the tests that follow on this page.
  await talker.page.reload();
});

it('reaches a phone that cannot connect to others, until its owner wants silence', async () => {
  // Must happen before the room is entered, so that the app finds no way to connect directly. The
  // speech then counts as `sounds`, and `voices` stays at zero.
  await listener.page.evaluate(() => Reflect.deleteProperty(window, 'RTCPeerConnection'));
  await Promise.all([enter(talker), enter(listener)]);
  await talk(talker);
  await expect.poll(async () => (await readLoudness(listener)).sounds).toBeGreaterThan(audible);
  const { sounds, voices } = await listen(listener);
  expect(sounds).toBeGreaterThan(audible);
  expect(voices).toBe(0);

  await listener.page.getByRole('button', { name: 'Settings' }).click();
  // The Home key moves a slider to its lowest value.
  await listener.page.getByRole('slider', { name: 'میزان صدای بازیکنان' }).press('Home');
  // The talker is told that this listener has turned the voices off.
  await talker.page.getByTitle('صدای بازیکنان قطع است').waitFor();
  await listener.page.waitForTimeout(1000);
  expect((await listen(listener)).sounds).toBe(0);
  // The choice must outlast a reload. It therefore also holds in later tests on this page, and the
  // one below does not measure loudness.
  await listener.page.reload();
  await listener.page.getByTitle('صدای بازیکنان قطع است').waitFor();
});

it('goes on while its speaker opens and closes the chat over a board with another finger', async () => {
  const { page } = talker;
  const { context } = server;
  // Fetches the room anew for each step instead of holding on to a record that a command may have
  // replaced.
  const readRoom = () => {
    const room = context.store.rooms.get(roomId);
    if (!room) throw new Error('The room is closed');
    return room;
  };
  setReady(context, readRoom(), guest.id, true);
  startMatch(context, readRoom(), owner.id);
  await goTo(page, `/rooms/${roomId}/game`);
  await boardOf(page).waitFor();
  // The mouse of Playwright is a single pointer, and this test needs a second touch while the
  // first is still down.
  const hand = await putHand(page);
  // Measured right before each touch, because opening the chat may shift the layout.
  const middleOf = async (element: Locator) => {
    const box = await element.boundingBox();
    if (!box) throw new Error('Nothing to tap');
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  };
  const chat = page.getByRole('dialog', { name: 'چت اتاق' });
  const talking = page.locator('.talk-button.is-talking');
  await hand.press(await middleOf(page.getByRole('button', { name: 'Hold to talk' })));
  await talking.waitFor();
  // The first finger is still on the talk button; this tap and the next must not end its press.
  await hand.tap(await middleOf(page.getByRole('button', { name: 'یه چیزی بنویس...' })), 1);
  await chat.waitFor();
  await hand.tap(await middleOf(chat), 1);
  await chat.waitFor({ state: 'detached' });
  // Checked without waiting: a press that was broken off and begun again would need time to show.
  expect(await talking.count()).toBe(1);
  // Shows that the button still follows the first finger after the chat has come and gone.
  await hand.lift();
  await talking.waitFor({ state: 'detached' });
  await hand.takeAway();
});
