/*
 * Lets a new player name the one who invited them and lets inviters claim gems for reaching steps.
 * The link is a single field, referredBy, on the invited user; invitees are counted by searching
 * for it, so no counter can drift. Claimed steps are listed on the inviter's own record.
 */
import { z } from 'zod';
import type { ReferralSummary } from '#rules/records/shop.ts';
import { referralRewards, wrongInviteCodesAllowed } from '#rules/referrals.ts';
import { createLimit } from '../auth/limits.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { RouteFamily } from './api.ts';

/** Only accounts younger than this can enter an invitation code. */
const codeEntryMs = 7 * 86_400_000;
const lockMs = 60_000;

export const referrals: RouteFamily = (api, context) => {
  const { now, store } = context;
  // Counts only codes that belong to nobody or to a bot. Once the allowed number is reached,
  // further tries are refused until the lock has passed.
  const wrongCodes = createLimit(now, wrongInviteCodesAllowed, lockMs);

  /** Never a bot: staff who act as one could earn gems for a player. */
  const canSubmitCode = (user: Readonly<User>) =>
    !user.bot && user.referredBy === null && now() - Date.parse(user.createdAt) < codeEntryMs;

  // Bots are left out here, so that neither the summary nor a claim counts them.
  const findInvitees = (inviter: Readonly<User>) =>
    store.users.find('referrer', inviter.id).filter(({ bot }) => !bot);

  api.user('GET', '/referrals/summary', ({ user }): ReferralSummary => {
    const invitees = findInvitees(user);
    const inviter = store.users.get(user.referredBy ?? '');
    return {
      invitedCount: invitees.length,
      rewards: referralRewards.map(({ gems, invites }) => ({
        invites,
        gems,
        unlocked: invitees.length >= invites,
        claimed: user.claimedReferralSteps.includes(invites),
      })),
      inviteCode: user.inviteCode,
      referredBy: inviter ? { userId: inviter.userId } : null,
      canSubmitCode: canSubmitCode(user),
      invitees: invitees.map(({ avatarUrl, fullName, userId }) => ({ userId, fullName, avatarUrl })),
    };
  });

  api.user('POST', '/referrals/code', ({ body, user }) => {
    const { code } = body(z.object({ code: z.string().trim().max(7) }));
    // Runs before the code is looked at, so a locked user learns nothing about it, even if it is
    // right.
    wrongCodes.check(user.id);
    // An account gets one inviter for good: once referredBy is set, this refuses every later code.
    if (!canSubmitCode(user)) throw new Refusal('دیگر نمی‌توانید کد دعوت وارد کنید.', 409);
    const inviter = store.users.first('inviteCode', code);
    if (!inviter || inviter.bot) {
      wrongCodes.count(user.id);
      throw new Refusal('کد دعوت اشتباه است.');
    }
    if (inviter.id === user.id) throw new Refusal('نمی‌توانید کد خودتان را وارد کنید.');
    // Stops two players from inviting each other: if A entered B's code, B cannot enter A's.
    if (inviter.referredBy === user.id) throw new Refusal('این دوست را خودتان دعوت کرده‌اید.');
    store.users.put({ ...user, referredBy: inviter.id });
    return { referredBy: { userId: inviter.userId } };
  });

  api.user('POST', '/referrals/claim', ({ body, user }) => {
    const { invites } = body(z.object({ invites: z.number() }));
    // A step is named by the number of invitees it needs, so the client sends that number and
    // never the gems.
    const reward = referralRewards.find((step) => step.invites === invites);
    // Undefined when no step has this number, so an invented step gets the same refusal as one not
    // reached yet.
    const isUnlocked = reward && findInvitees(user).length >= invites;
    if (!isUnlocked) throw new Refusal('این جایزه هنوز باز نشده است.', 409);
    if (user.claimedReferralSteps.includes(invites)) throw new Refusal('این جایزه را قبلاً گرفته‌اید.', 409);
    const claimedReferralSteps = [...user.claimedReferralSteps, invites];
    // Gems and the claimed step go into one record and one write, so neither can be saved without
    // the other. Nothing is awaited between the check and this write.
    const { gem } = store.users.put({ ...user, gem: user.gem + reward.gems, claimedReferralSteps });
    return { newGemCount: gem, gemsAwarded: reward.gems };
  });
};
