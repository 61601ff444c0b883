import type { PresenceDayPage, PresencePeaksReport } from '../../records/staffPeople.ts';

export interface AdminPresenceRoutes {
  '/admin/presence/peaks': { GET: { answer: PresencePeaksReport } };
  /** Without `day` it returns the days with records, "YYYY-MM-DD" in Tehran; with `day` one page of that day. */
  '/admin/users/:userId/presence': {
    GET: { query: { day?: string; before?: string }; answer: { days: string[] } | PresenceDayPage };
  };
}
