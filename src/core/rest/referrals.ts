import { callApi } from './client.ts';

export const getReferralsSummary = (token: string) => callApi('GET', '/referrals/summary', { token });

export const postReferralsCode = (token: string, code: string) =>
  callApi('POST', '/referrals/code', { token, body: { code } });

/** `invites` is the number of invitations that the claimed reward requires. */
export const postReferralsClaim = (token: string, invites: number) =>
  callApi('POST', '/referrals/claim', {
    token,
    body: { invites },
  });
