/*
 * Tests signing in from end to end, over real HTTP calls and sockets to a test server. The usual
 * path is a phone number, a code read back from the server, a device key bound to the session, and
 * then a token that needs a new proof from that key for each call. Sessions replace, accompany or
 * end one another, and the tests follow what that does to open sockets. Most tests share one
 * server, so each uses phone numbers of its own; otherwise the wait between codes, or a newer
 * sign-in, would disturb its neighbours.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { OtpChallenge, PendingRegistration, SignedInAnswer } from '#rules/records/account.ts';
import type { SystemMetrics } from '#rules/records/staffServer.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { call, createDevice, createPlayer, signIn, startTestServer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Takes any value, so that malformed phones can be sent as well.
 */
const login = (phone: unknown) =>
  call<OtpChallenge & { message: string }>(server, 'POST', '/auth/login', { phone });
const verify = (body: object) => call<{ message: string }>(server, 'POST', '/auth/verify-otp', body);

/** Resolves when the socket connects, or with the message of the connection error. */
function outcomeOf(socket: ReturnType<ReturnType<typeof createPlayer>['connect']>): Promise<string> {
  // Never rejects, so a refusal can be compared like a success. The first of the two events
  // decides; later ones, such as those of a reconnect, change nothing.
  return new Promise((resolve) => {
    socket.once('connect', () => resolve('connected'));
    socket.once('connect_error', ({ message }) => resolve(message));
  });
}

test('a new number registers, signs in again on the same device and finds its account', async () => {
  const device = createDevice();
  const first = await signIn(server, '+989120000001', '  سارا ', device);
  // The number already has an account, so this name must not replace the first one, which was
  // stored without its outer spaces.
  const again = await signIn(server, '+989120000001', 'ignored', device);
  const { body } = await again.call<UserRecord>('GET', '/auth/me');
  expect(body).toMatchObject({
    id: first.id,
    fullName: 'سارا',
    role: 'normal',
    hasCompletedAppTutorial: false,
  });
  expect(body).not.toHaveProperty('phone');
  // The second sign-in ends the first session although the device is the same.
  expect((await first.call('GET', '/auth/me')).status).toBe(401);
});

describe('one-time codes', () => {
  const publicKeyJwk = createDevice().publicKeyJwk;

  // An object counts as a missing phone and is not turned into text. The last two are strings, and
  // are told apart by whether they hold any number.
  test.each([
    [undefined, 'Phone number is required'],
    ['', 'Phone number is required'],
    [{ $ne: 1 }, 'Phone number is required'],
    ['abc', 'Phone number is invalid'],
    ['123', 'Phone number must be a valid international number'],
  ])('the phone %j is refused', async (phone, message) => {
    expect(await login(phone)).toMatchObject({ status: 400, body: { message } });
  });

  test('a second request has to wait, a wrong code may be tried again, a right one serves one device', async () => {
    const { requestId } = (await login('+989120000002')).body;
    // The same number in its local form. It must be brought to one form before the wait is looked
    // up, or this would count as a new phone.
    const repeat = await login('0912 000 0002');
    expect(repeat.status).toBe(429);
    expect(repeat.body).toMatchObject({
      retryAfter: expect.any(Number),
      message: expect.stringMatching(/^Try again in/),
    });

    const code = await server.readCode('+989120000002');
    // The real code is not known beforehand, so the wrong one is picked to differ from it.
    const wrong = code === '111111' ? '222222' : '111111';
    expect(await verify({ requestId, code: wrong, publicKeyJwk })).toMatchObject({
      status: 400,
      body: { message: 'Invalid OTP code' },
    });
    // Succeeds after a wrong guess, so one mistake does not spend the code. It also binds the code
    // to this key, which is why the other device below is turned away.
    expect((await verify({ requestId, code, publicKeyJwk })).status).toBe(200);
    const other = createDevice().publicKeyJwk;
    expect((await verify({ requestId, code, publicKeyJwk: other })).body.message).toBe(
      'OTP code has already been used',
    );
  });

  test('guessing ends after five wrong codes, even with the right one', async () => {
    const { requestId } = (await login('+989120000003')).body;
    const code = await server.readCode('+989120000003');
    const wrong = code === '111111' ? '222222' : '111111';
    // One after the other, so that five failures are on record before the right code is tried as
    // the sixth.
    for (let guess = 0; guess < 5; guess += 1) await verify({ requestId, code: wrong, publicKeyJwk });
    expect((await verify({ requestId, code, publicKeyJwk })).body.message).toMatch(
      /^Too many incorrect codes/,
    );
  });

  test('a code runs out', async () => {
    const { requestId } = (await login('+989120000004')).body;
    const code = await server.readCode('+989120000004');
    const challenge = server.context.store.challenges.get(requestId);
    // Moves the end of the code to 1970 in the store instead of waiting for it. If the challenge
    // were not found, the code would still be valid and the check below would fail.
    if (challenge)
      server.context.store.challenges.put({ ...challenge, expiresAt: new Date(0).toISOString() });
    expect((await verify({ requestId, code, publicKeyJwk })).body.message).toMatch(/^OTP code has expired/);
  });

  // No request has the id `x`, yet the answers name the code or the key: the form of the input is
  // checked before the request is looked up. A code sent as a number is refused even with the
  // right digits. The last two cases change one field each of a key that is otherwise good.
  test.each([
    [{ requestId: 'nothing', code: '123456', publicKeyJwk }, 'OTP request is invalid or has expired'],
    [{ code: '123456', publicKeyJwk }, 'OTP request is invalid'],
    [{ requestId: 'x', code: '12345', publicKeyJwk }, 'OTP code must be 6 digits'],
    [{ requestId: 'x', code: 123456, publicKeyJwk }, 'OTP code must be 6 digits'],
    [{ requestId: 'x', code: '123456' }, 'Device key is invalid'],
    [
      { requestId: 'x', code: '123456', publicKeyJwk: { ...publicKeyJwk, crv: 'P-384' } },
      'Device key is invalid',
    ],
    [
      { requestId: 'x', code: '123456', publicKeyJwk: { ...publicKeyJwk, x: 'A'.repeat(43) } },
      'Device key is invalid',
    ],
  ])('verification %# is refused', async (body, message) => {
    expect(await verify(body)).toMatchObject({ status: 400, body: { message } });
  });

  test('registration needs the token of its own proved number, and a name', async () => {
    const { requestId } = (await login('+989120000005')).body;
    const code = await server.readCode('+989120000005');
    const proved = await call<{ onboardingToken: string }>(server, 'POST', '/auth/verify-otp', {
      requestId,
      code,
      publicKeyJwk,
    });
    const { onboardingToken } = proved.body;
    // Starts from valid fields and lets a case override one, so each refusal has a single cause.
    const register = (fields: object) =>
      call<{ message?: string }>(server, 'POST', '/auth/complete-registration', {
        requestId,
        onboardingToken,
        publicKeyJwk,
        fullName: 'رضا',
        ...fields,
      });
    // The name of 129 characters is one over the limit, and the one of spaces is empty once
    // trimmed.
    const refused: [object, string][] = [
      [{ onboardingToken: 'stolen' }, 'Registration session is invalid or has expired'],
      [{ requestId: 'other' }, 'Registration session is invalid or has expired'],
      [{ fullName: '   ' }, 'Name must be at least 1 character'],
      [{ fullName: 'x'.repeat(129) }, 'Name must be at most 128 characters'],
      [{ fullName: 7 }, 'Full name is invalid'],
    ];
    for (const [fields, message] of refused) expect((await register(fields)).body.message).toBe(message);
    // The same token still works after five refusals, so a mistyped name does not force a new
    // code.
    expect((await register({})).status).toBe(200);
    const other = createDevice().publicKeyJwk;
    // Once used, the token does not serve a second key.
    expect((await register({ publicKeyJwk: other })).status).toBe(400);
  });

  test('a code that cannot be sent is no fault of the server, and may be asked for again at once', async () => {
    // A server of its own, as sending has to fail for every code.
    const silent = await startTestServer({}, { sendCode: () => Promise.reject(new Error('no provider')) });
    vi.spyOn(console, 'error').mockReturnValue();
    // The second round must get the same 400 and not a 429: a code that was never sent starts no
    // waiting time.
    for (let attempt = 0; attempt < 2; attempt += 1) {
      expect(await call(silent, 'POST', '/auth/login', { phone: '09120000001' })).toMatchObject({
        status: 400,
        body: { message: 'Failed to send OTP. Please try again.' },
      });
    }
    vi.restoreAllMocks();
    await silent.close();
  });
});

test('a step whose answer was lost can be repeated by the same device, until its session ends', async () => {
  const phone = '+989120000070';
  const device = createDevice();
  const { requestId } = (await login(phone)).body;
  const code = await server.readCode(phone);
  // The time is taken anew at each call unless a test passes an older one.
  const prove = ({ publicKeyJwk } = device, sentAt = Date.now()) =>
    call<SignedInAnswer & PendingRegistration>(server, 'POST', '/auth/verify-otp', {
      requestId,
      code,
      publicKeyJwk,
      sentAt,
    });
  const register = (onboardingToken: string, { publicKeyJwk } = device) =>
    call<SignedInAnswer>(server, 'POST', '/auth/complete-registration', {
      requestId,
      onboardingToken,
      publicKeyJwk,
      fullName: 'سارا',
    });
  const lost = await prove();
  // Repeating the step hands out a new token, and the one from the lost answer stops working.
  const { onboardingToken } = (await prove()).body;
  expect((await register(lost.body.onboardingToken)).status).toBe(400);
  // The calls run in this order. By the third the account exists, so proving the code again signs
  // in instead of asking for a registration.
  const answers = [await register(onboardingToken), await register(onboardingToken), await prove()];
  const players = answers.map(({ body }) => createPlayer(server, body, device));
  expect(new Set(players.map(({ id }) => id)).size).toBe(1);
  const statuses = await Promise.all(
    players.map(async (player) => (await player.call('GET', '/auth/me')).status),
  );
  // Each repeat replaces the session before it, so one account never has three live sessions from
  // one sign-in.
  expect(statuses).toEqual([401, 401, 200]);

  // The line has held up an earlier try.
  expect((await prove(device, Date.now() - 60_000)).status).toBe(400);
  // The late try above must not have ended the session that is in use.
  expect((await players.at(-1)?.call('GET', '/auth/me'))?.status).toBe(200);

  // Knows the code and the token but has another key, so neither step can be repeated.
  const thief = createDevice();
  expect([(await prove(thief)).status, (await register(onboardingToken, thief)).status]).toEqual([400, 400]);
  // Logging out ends the time for repeats, even for the device that owns the session.
  await players.at(-1)?.call('POST', '/auth/logout', {});
  expect([(await prove()).status, (await register(onboardingToken)).status]).toEqual([400, 400]);
});

describe('proofs', () => {
  const minute = 60_000;
  // A null token or an undefined proof leaves its header out, which is different from sending an
  // empty one.
  const me = (token: string | null, proof?: string) =>
    call<{ message: string }>(server, 'GET', '/auth/me', undefined, {
      ...(token !== null && { Authorization: `Bearer ${token}` }),
      ...(proof !== undefined && { 'x-pop': proof }),
    });

  test('a token is worth nothing without a fresh proof of its own device, used once', async () => {
    const { device, token } = await signIn(server, '+989120000010');
    // A proof has three parts joined by dots, which the cases below recombine.
    const [head, payload, signature = ''] = device.prove().split('.');
    const otherHead = Buffer.from('{"alg":"none","typ":"nuvaro-pop"}').toString('base64url');
    // A message of null means that the proof is accepted. For `changed`, the first character of
    // the signature becomes A, or B if it was A, so it differs whatever the signature is. The
    // clock cases put the limit between 4 and 6 minutes: 6 is refused in either direction, while 4
    // minutes behind still passes.
    const cases: [name: string, token: string | null, proof: string | undefined, message: string | null][] = [
      ['no token', null, device.prove(), 'Missing bearer token'],
      ['unknown token', 'x'.repeat(43), device.prove(), 'Invalid or expired auth token'],
      ['stolen token, no key', token, undefined, 'Device proof is missing'],
      ['stolen token, other key', token, createDevice().prove(), 'Device proof is invalid'],
      ['no signature', token, `${head}.${payload}.`, 'Device proof is invalid'],
      ['unsigned', token, `${otherHead}.${payload}.${signature}`, 'Device proof is invalid'],
      [
        'changed',
        token,
        `${head}.${payload}.${signature.replace(/^./, (first) => (first === 'A' ? 'B' : 'A'))}`,
        'Device proof is invalid',
      ],
      [
        'payload of another proof',
        token,
        `${head}.${device.prove().split('.')[1]}.${signature}`,
        'Device proof is invalid',
      ],
      ['garbage', token, 'a.b.c', 'Device proof is invalid'],
      ['stale', token, device.prove({ iat: Date.now() - 6 * minute }), 'Device proof has expired'],
      ['from the future', token, device.prove({ iat: Date.now() + 6 * minute }), 'Device proof has expired'],
      ['a slow clock', token, device.prove({ iat: Date.now() - 4 * minute }), null],
    ];
    for (const [name, bearer, proof, message] of cases) {
      const { body, status } = await me(bearer, proof);
      // The name is part of what is compared, so a failure shows which case it was.
      expect([name, status, status === 200 ? null : body.message]).toEqual([
        name,
        message ? 401 : 200,
        message,
      ]);
    }
    const proof = device.prove();
    // Sent together, so the check and the marking of a proof as used must not leave a gap between
    // them. Which of the three wins is open, hence the sorting.
    const answers = await Promise.all([me(token, proof), me(token, proof), me(token, proof)]);
    expect(answers.map(({ status }) => status).sort()).toEqual([200, 401, 401]);
  });

  test('a proof that has served does not serve again after a restart', async () => {
    // A folder that outlives the first server, so the second one starts from the same data.
    const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-proofs-'));
    const first = await startTestServer({ dataFolder });
    const { device, token } = await signIn(first, '+989120000011');
    const statusAt = async (place: TestServer, proof: string) => {
      const headers = { Authorization: `Bearer ${token}`, 'x-pop': proof };
      return (await call(place, 'GET', '/auth/me', undefined, headers)).status;
    };
    const seen = device.prove();
    expect(await statusAt(first, seen)).toBe(200);
    // Closed before the next server opens the same folder.
    await first.close();
    const second = await startTestServer({ dataFolder });
    // The fresh proof shows that the session itself survived the restart, so the 401 comes from
    // the used proof.
    expect([await statusAt(second, seen), await statusAt(second, device.prove())]).toEqual([401, 200]);
    await second.close();
    rmSync(dataFolder, { recursive: true });
  });
});

test('the account lives on the device that signed in last', async () => {
  const old = await signIn(server, '+989120000020');
  const oldSocket = old.connect();
  expect(await outcomeOf(oldSocket)).toBe('connected');
  // Two sockets of one session live side by side; a second tab does not push out the first.
  const secondTab = old.connect();
  expect(await outcomeOf(secondTab)).toBe('connected');
  expect(oldSocket.connected).toBe(true);

  // Listens before the new sign-in, as the event could otherwise pass unheard. The old socket is
  // cut off, and its attempt to connect again brings the refusal.
  const refusal = new Promise((resolve) =>
    oldSocket.once('connect_error', ({ message }) => resolve(message)),
  );
  const current = await signIn(server, '+989120000020');
  expect(await refusal).toBe('ACTIVE_ELSEWHERE');
  // The socket learns that the account is active elsewhere, while a plain call gets a general
  // message.
  expect(await old.call('GET', '/auth/me')).toMatchObject({ status: 401, body: { message: 'Unauthorized' } });
  const socket = current.connect();
  expect(await outcomeOf(socket)).toBe('connected');

  const closed = new Promise((resolve) => socket.once('disconnect', resolve));
  await current.call('POST', '/auth/logout', {});
  await closed;
  expect((await current.call('GET', '/auth/me')).status).toBe(401);
  // Closed by hand, as a refused client may go on trying to connect.
  for (const one of [oldSocket, secondTab, socket]) one.close();
});

test('a handshake without a proof is refused', async () => {
  const { token, device, ...player } = await signIn(server, '+989120000021');
  // Token and user are real and the proof alone is missing, so nothing else can explain the
  // refusal.
  const socket = createPlayer(
    server,
    { token, user: (await player.call<UserRecord>('GET', '/auth/me')).body },
    { ...device, prove: () => '' },
  ).connect();
  expect(await outcomeOf(socket)).toBe('Device proof is missing');
  socket.close();
});

test('staff act as a bot and come back; players do neither', async () => {
  const { store } = server.context;
  const staff = await signIn(server, '+989120000030');
  const player = await signIn(server, '+989120000031');
  const bot = store.users.first('role', 'bot');
  const path = `/admin/bots/${bot?.id}/impersonate`;
  // The path and the session are the same as below; the role given next is what makes the
  // difference.
  expect((await staff.call('POST', path, {})).status).toBe(403);
  server.give(staff, { role: 'observer' });

  const answer = await staff.call<SignedInAnswer>('POST', path, {});
  // The bot's session is bound to the key of the staff member's device, so the same token on
  // another device gets a 401 further down.
  const asBot = createPlayer(server, answer.body, staff.device);
  expect((await asBot.call<UserRecord>('GET', '/auth/me')).body).toMatchObject({ role: 'bot', id: bot?.id });
  // Acting as a bot does not replace the staff member's own session, unlike a second sign-in.
  expect((await staff.call('GET', '/auth/me')).status).toBe(200);
  // A session as a bot has no staff rights, so it cannot move on to another bot.
  expect((await asBot.call('POST', path, {})).status).toBe(403);
  const stolen = createPlayer(server, answer.body, createDevice());
  expect((await stolen.call('GET', '/auth/me')).status).toBe(401);
  expect((await player.call('POST', '/auth/exit-impersonation', {})).status).toBe(403);

  const back = await asBot.call<SignedInAnswer>('POST', '/auth/exit-impersonation', {});
  // Leads back to the account that started, with a new session; the bot's session ends with it.
  expect(back.body.user).toMatchObject({ id: staff.id, role: 'observer' });
  expect((await asBot.call('GET', '/auth/me')).status).toBe(401);
  expect((await createPlayer(server, back.body, staff.device).call('GET', '/auth/me')).status).toBe(200);
});

test("a phone's message service hears messages, may do nothing else and ends with its session", async () => {
  const player = await signIn(server, '+989120000040');
  const friend = await signIn(server, '+989120000041');
  await player.call('POST', '/friends/requests', { receiverId: friend.id });
  // The id of the request is taken from the store, as the friend needs it to accept.
  const [request] = server.context.store.friendRequests.find('receiver', friend.id);
  await friend.call('POST', `/friends/requests/${request?.id}/accept`);

  const device = createDevice();
  const { publicKeyJwk } = device;
  const { body } = await player.call<{ companionToken: string }>('POST', '/auth/companion-device', {
    publicKeyJwk,
  });
  const user = (await player.call<UserRecord>('GET', '/auth/me')).body;
  const companion = createPlayer(server, { token: body.companionToken, user }, device);
  // The token is valid, so this is a 403 for the kind of session and not a 401.
  expect((await companion.call('GET', '/friends')).status).toBe(403);
  const socket = companion.connect();
  expect(await outcomeOf(socket)).toBe('connected');
  const heard: string[] = [];
  // Resolves at the first event of any name. Everything heard is kept, so the comparison below
  // also fails if another event came before the message.
  const message = new Promise<void>((resolve) => {
    socket.onAny((event) => {
      heard.push(event);
      resolve();
    });
  });
  await friend.call('GET', `/chat/${player.id}`);
  await friend.call('POST', `/chat/${player.id}/messages`, { message: 'سلام' });
  await message;
  expect(heard).toEqual(['direct-chat:new-message']);

  // Set up before the logout, which reaches the companion's socket through the session that
  // created it.
  const ended = new Promise((resolve) => socket.once('connect_error', ({ message }) => resolve(message)));
  await player.call('POST', '/auth/logout', {});
  expect(await ended).toBe('Invalid or expired auth token');
  socket.close();
});

test('who acted as a bot no longer reads along once he has signed out, not on a companion device either', async () => {
  const staff = await signIn(server, '+989120000050');
  server.give(staff, { role: 'observer' });
  const bot = server.context.store.users.first('role', 'bot');
  const path = `/admin/bots/${bot?.id}/impersonate`;
  const { body } = await staff.call<SignedInAnswer>('POST', path, {});
  const device = createDevice();
  const { publicKeyJwk } = device;
  // The companion is registered from within the bot's session, which itself hangs on the staff
  // member's. Three sessions are linked in a row.
  const { companionToken } = (
    await createPlayer(server, body, staff.device).call<{ companionToken: string }>(
      'POST',
      '/auth/companion-device',
      { publicKeyJwk },
    )
  ).body;
  const socket = createPlayer(server, { ...body, token: companionToken }, device).connect();
  expect(await outcomeOf(socket)).toBe('connected');
  const ended = new Promise((resolve) => socket.once('connect_error', ({ message }) => resolve(message)));
  // Ends the first session of the row; the socket on the third must close with it.
  await staff.call('POST', '/auth/logout', {});
  expect(await ended).toBe('Invalid or expired auth token');
  socket.close();
});

test('a phone whose session has ended does not use up the connections of its former owner', async () => {
  const old = await signIn(server, '+989120000060');
  const current = await signIn(server, '+989120000060');
  // All 70 belong to the same account as the current phone, so if refused sockets were counted,
  // they could fill its share of connections before the last one arrives.
  const sockets = Array.from({ length: 70 }, () => old.connect());
  const outcomes = await Promise.all(sockets.map(outcomeOf));
  expect(new Set(outcomes)).toEqual(new Set(['ACTIVE_ELSEWHERE']));
  const socket = current.connect();
  expect(await outcomeOf(socket)).toBe('connected');
  for (const one of [...sockets, socket]) one.close();
});

test('one address gets its share of codes; the total locks nobody out, but staff are warned', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const small = await startTestServer({ codesPerHour: 3 });
  let phone = 9_120_000_100;
  const statusFor = async (address?: string) => {
    phone += 1;
    const headers: Record<string, string> = address ? { 'X-Forwarded-For': `9.9.9.9, ${address}` } : {};
    return (await call(small, 'POST', '/auth/login', { phone: `+98${phone}` }, headers)).status;
  };
  const statuses: number[] = [];
  for (const address of ['5.6.7.8', '5.6.7.8', '5.6.7.8', '5.6.7.8', '5.6.7.9', undefined, undefined]) {
    statuses.push(await statusFor(address));
  }
  expect(statuses).toEqual([200, 200, 200, 429, 200, 200, 200]);
  expect(logged).toHaveBeenCalledTimes(1);

  // Needs a code as well: with the six sent above it makes the 7 that the metrics show. The
  // refused call does not count.
  const admin = await signIn(small, '+989120000199');
  small.give(admin, { role: 'admin' });
  const { ops } = (await admin.call<SystemMetrics>('GET', '/admin/system/metrics')).body;
  expect(ops?.checks).toContainEqual(
    expect.objectContaining({ key: 'sign-in-codes', status: 'bad', value: '7' }),
  );
  logged.mockRestore();
  await small.close();
});
