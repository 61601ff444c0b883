import type { ReferralSummary } from '#runtime/rules/records/shop.ts';
import { callApi } from './client.ts';

export const getReferralsSummary = (token: string) =>
  callApi<ReferralSummary>('GET', '/referrals/summary', { token });

export const postReferralsCode = (token: string, code: string) =>
  callApi<{ referredBy: { userId: string } }>('POST', '/referrals/code', { token, body: { code } });

/** `invites` is the threshold of the claimed reward. */
export const postReferralsClaim = (token: string, invites: number) =>
  callApi<{ newGemCount: number; gemsAwarded: number }>('POST', '/referrals/claim', {
    token,
    body: { invites },
  });
