/*
 * Types the staff calls for the lockdown, announcement and release settings. Each PATCH takes the
 * same type that its GET returns, not a Partial of it.
 */
import type { ReleaseSettings, SwitchedMessage } from '../../records/account.ts';

export interface AdminSettingsRoutes {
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
}
