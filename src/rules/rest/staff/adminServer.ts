/*
 * Types the staff calls that read system metrics, probe connectivity and read the SMS credit; all
 * of them are GET requests.
 */
import type { ConnectivityProbeResult, SmsCredit, SystemMetrics } from '../../records/staffServer.ts';

export interface AdminServerRoutes {
  '/admin/system/metrics': { GET: { query: { includeFtp?: 0 }; answer: SystemMetrics } };
  /** `cb` makes each URL unique, to bypass caches. */
  '/admin/system/connectivity-probe': { GET: { query: { cb: number }; answer: ConnectivityProbeResult } };
  '/admin/sms/credit': { GET: { answer: SmsCredit } };
}
