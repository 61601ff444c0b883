import type { UserHandle } from '../records/ids.ts';
import type { ReferralSummary } from '../records/shop.ts';

export interface ReferralRoutes {
  '/referrals/summary': { GET: { answer: ReferralSummary } };
  '/referrals/code': { POST: { body: { code: string }; answer: { referredBy: { userId: UserHandle } } } };
  /** `invites` is the number of invitations that the claimed reward requires. */
  '/referrals/claim': {
    POST: { body: { invites: number }; answer: { newGemCount: number; gemsAwarded: number } };
  };
}
