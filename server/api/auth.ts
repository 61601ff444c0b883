/*
 * Registers the routes for signing in by phone number and one-time code, for registration, for the
 * own profile, and for bot and companion sessions that hang on another session. Sign-in runs
 * through a challenge: the first call asks for a code, verify-otp checks it and either opens a
 * session or, for a phone without a user, answers with what registration needs.
 * Complete-registration then creates the user and ends in the same `enter` step. The handlers
 * share the store, clock and session service of the context.
 */
import { z } from 'zod';
import type { DevicePublicKeyJwk, SignedInAnswer, VerifyOtpAnswer } from '#rules/records/account.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { clientAddress } from '../auth/clientAddress.ts';
import { createCodes } from '../auth/codes.ts';
import { deviceKey } from '../auth/deviceKey.ts';
import { hashToken } from '../auth/sessions.ts';
import { createUser, ownRecord } from '../players/account.ts';
import { readName } from '../players/name.ts';
import { applyProfile, fullNameShape, profilePatch } from '../players/profile.ts';
import { Refusal } from '../refusal.ts';
import { postMessage } from '../social/directChat.ts';
import { pushToUser } from '../social/push.ts';
import { supportAccount, welcomeMessage } from '../social/support.ts';
import type { Challenge, User } from '../store/accounts.ts';
import type { RouteFamily } from './api.ts';

const phoneRequest = z.object({
  phone: z.string('Phone number is required'),
  attemptId: z.uuid().optional(),
});
/**
 * The code stays a string, so "012345" keeps its leading zero. Without the u or i flag, \d matches
 * only 0 to 9, so Persian digits are refused here.
 */
const verification = z.object({
  requestId: z.string('OTP request is invalid'),
  code: z.string('OTP code must be 6 digits').regex(/^\d{6}$/, 'OTP code must be 6 digits'),
  publicKeyJwk: deviceKey,
  sentAt: z.number().optional(),
});
const registration = z.object({
  requestId: z.string('Registration session is invalid'),
  onboardingToken: z.string('Registration session is invalid'),
  fullName: fullNameShape,
  publicKeyJwk: deviceKey,
  appSource: z.enum(['web', 'direct', 'bazaar', 'myket']).optional(),
  sentAt: z.number().optional(),
});
const appEntry = z.object({
  version: z.string().max(32),
  source: z.enum(['web', 'direct', 'bazaar', 'myket']),
});

export const auth: RouteFamily = (api, context) => {
  const { now, options, sessions, store } = context;
  const codes = createCodes(context);

  const welcome = (user: Readonly<User>, token: string): SignedInAnswer => ({
    token,
    user: ownRecord(user, now()),
  });

  /** Signs the device in, also when it has lost an earlier answer: the session of that one ends. */
  function enter(challenge: Readonly<Challenge>, user: Readonly<User>, publicKey: DevicePublicKeyJwk) {
    const token = sessions.openOnly(user.id, publicKey);
    // Needs the token made just above. The stored sessionId is how complete-registration
    // recognises a repeated call for a challenge that has already signed someone in.
    store.challenges.put({ ...challenge, sessionId: hashToken(token) });
    return welcome(user, token);
  }

  // Staff hear of a new member twice over: by socket event, and by a push to each user whose role
  // is admin or observer. The tag contains the name, so two members with equal names give equal
  // tags.
  function greetNewMember(user: Readonly<User>) {
    context.tellStaff(socketEvents.staffNewMember, { fullName: user.fullName });
    const title = `${user.fullName} عضو نوارو شد ✅`;
    for (const role of ['admin', 'observer']) {
      for (const { id } of store.users.find('role', role)) {
        pushToUser(context, id, {
          type: 'staff-new-member',
          title,
          body: 'عضو جدید',
          tag: `staff-new-member:${title}`,
        });
      }
    }
  }

  // Both paths do exactly the same. Whether the phone belongs to a user is looked up in
  // verify-otp, after the code has been checked.
  for (const path of ['/auth/login', '/auth/register'] as const) {
    api.anyone('POST', path, ({ body, request }) => {
      const forwardedFor = request.headers['x-forwarded-for'];
      // Clients can write the forwarded header themselves, so it is weighed together with the
      // socket's address and the configured proxies; without configuration that list is empty.
      const address = clientAddress(request.raw.socket.remoteAddress, forwardedFor, options.proxies ?? []);
      const { attemptId, phone } = body(phoneRequest);
      return codes.request(phone, address, attemptId);
    });
  }

  api.anyone('POST', '/auth/verify-otp', ({ body }): VerifyOtpAnswer => {
    const { code, publicKeyJwk, requestId, sentAt } = body(verification);
    const challenge = codes.verify(requestId, code, publicKeyJwk, sentAt);
    // The phone comes from the verified challenge, as the body carries none.
    const user = store.users.first('phone', challenge.phone);
    if (!user) return { needsProfile: true, ...codes.startRegistration(challenge) };
    return enter(challenge, user, publicKeyJwk);
  });

  api.anyone('POST', '/auth/complete-registration', ({ body }) => {
    const { appSource, fullName, onboardingToken, publicKeyJwk, requestId, sentAt } = body(registration);
    // Read before the challenge is finished: a refused name throws here, and the client can try
    // another with the same challenge.
    const name = readName(context, fullName);
    const challenge = codes.finishRegistration(requestId, onboardingToken, publicKeyJwk, sentAt);
    const { phone, sessionId } = challenge;
    const known = store.users.first('phone', phone);
    // A repeat after a lost answer: the first call created the user and stored a sessionId, so
    // this one signs in instead of failing with 409. A known phone without a sessionId was
    // registered through another challenge.
    if (known && sessionId) return enter(challenge, known, publicKeyJwk);
    if (known) throw new Refusal('Phone number is already in use', 409);
    // The user and the welcome message are written in one change, the user first because the
    // message is addressed to that record.
    const user = store.change(() => {
      const created = createUser(store, now(), {
        fullName: name,
        phone,
        lastLoginAppSource: appSource ?? null,
      });
      postMessage(
        context,
        { self: supportAccount(context), friend: created, agentName: null },
        welcomeMessage,
      );
      return created;
    });
    const answer = enter(challenge, user, publicKeyJwk);
    // Comes last, so staff hear only of completed registrations. The repeat above returns earlier
    // and does not announce the member again.
    greetNewMember(user);
    return answer;
  });

  api.user('GET', '/auth/me', ({ user }) => ownRecord(user, now()));
  api.user('PATCH', '/auth/profile', ({ body, user }) => {
    const changed = store.users.put(applyProfile(context, user, body(profilePatch)));
    return ownRecord(changed, now());
  });

  api.user(
    'POST',
    '/auth/app-entry',
    ({ body, user }) => {
      const { source, version } = body(appEntry);
      const lastLoginAt = new Date(now()).toISOString();
      store.users.put({ ...user, lastLoginAt, lastLoginAppSource: source, lastLoginAppVersion: version });
      return {};
    },
    { duringTimeout: true },
  );

  api.user(
    'POST',
    '/auth/logout',
    ({ session }) => {
      sessions.end(session, 'revoked');
      return {};
    },
    { duringTimeout: true },
  );

  /** Bound to the device key of the staff member, so no other device can act as the bot. */
  api.staff('POST', '/admin/bots/:botId/impersonate', ({ param, session, user }) => {
    const bot = store.users.get(param('botId'));
    // A missing id and an ordinary user get the same 404, so only accounts marked as bots can be
    // acted for.
    if (!bot?.bot) throw new Refusal('User not found', 404);
    console.log(`[staff] ${user.fullName} (${user.userId}) acts as bot ${bot.fullName} (${bot.userId})`);
    const { publicKey } = session;
    // The parentId leads exit-impersonation back to the staff session.
    return welcome(bot, sessions.open({ userId: bot.id, kind: 'bot', publicKey, parentId: session.id }));
  });

  /** Issues a new token for the staff session: of the old one only the hash is stored. */
  api.user(
    'POST',
    '/auth/exit-impersonation',
    ({ session }) => {
      const parent = session.kind === 'bot' ? store.sessions.get(session.parentId ?? '') : undefined;
      const staff = parent && store.users.get(parent.userId);
      // One 403 covers a session that is not a bot's, a parent that is missing or ended, and a
      // staff user who no longer exists.
      if (!parent || parent.ended || !staff) throw new Refusal('Forbidden', 403);
      const { kind, publicKey, userId } = parent;
      const token = sessions.open({ kind, publicKey, userId });
      // Ended only after the checks, so a refused exit leaves the bot session as it was.
      sessions.end(session, 'revoked');
      return welcome(staff, token);
    },
    { duringTimeout: true },
  );

  api.user(
    'POST',
    '/auth/companion-device',
    ({ body, session, user }) => {
      const { publicKeyJwk } = body(z.object({ publicKeyJwk: deviceKey }));
      // Must precede the opening below, or the new companion would be ended too. Asking twice
      // leaves only the second companion open.
      sessions.endCompanions(session);
      const companionToken = sessions.open({
        userId: user.id,
        kind: 'companion',
        publicKey: publicKeyJwk,
        parentId: session.id,
      });
      return { companionToken };
    },
    { duringTimeout: true },
  );

  api.user(
    'DELETE',
    '/auth/companion-device',
    ({ session }) => {
      sessions.endCompanions(session);
      return {};
    },
    { duringTimeout: true },
  );
};
