import type { LocationRecord, ReleaseSettings, SwitchedMessage } from '../../records/account.ts';
import type {
  ConnectivityProbeResult,
  MediaListing,
  SmsCredit,
  SystemMetrics,
} from '../../records/staffServer.ts';

export interface AdminServerRoutes {
  '/admin/lockdown': {
    GET: { answer: SwitchedMessage };
    PATCH: { body: SwitchedMessage; answer: SwitchedMessage };
  };
  '/admin/announcement': {
    GET: { answer: SwitchedMessage };
    PATCH: { body: SwitchedMessage; answer: SwitchedMessage };
  };
  '/admin/release': {
    GET: { answer: ReleaseSettings };
    PATCH: { body: ReleaseSettings; answer: ReleaseSettings };
  };
  '/admin/locations/provinces': { GET: { answer: LocationRecord[] } };
  '/admin/locations/provinces/:provinceId/cities': { GET: { answer: LocationRecord[] } };
  '/admin/locations/cities': { POST: { body: { provinceId: number; name: string }; answer: LocationRecord } };
  '/admin/locations/cities/:cityId': {
    PATCH: { body: { name: string }; answer: LocationRecord };
    DELETE: { answer: object };
  };
  '/admin/system/metrics': { GET: { query: { includeFtp?: 0 }; answer: SystemMetrics } };
  /** `cb` makes each URL unique, to bypass caches. */
  '/admin/system/connectivity-probe': { GET: { query: { cb: number }; answer: ConnectivityProbeResult } };
  /** Files on the upload host; without a path the root. */
  '/admin/system/ftp-browse': { GET: { query: { path?: string }; answer: MediaListing } };
  '/admin/system/ftp-delete': { POST: { body: { path: string }; answer: object } };
  /** Media files on the server itself. */
  '/admin/system/fs-browse': { GET: { query: { path?: string }; answer: MediaListing } };
  '/admin/system/fs-delete': { POST: { body: { path: string }; answer: object } };
  /** Returns the file itself. */
  '/admin/system/fs-content': { GET: { query: { path: string } } };
  '/admin/sms/credit': { GET: { answer: SmsCredit } };
}
