import type {
  LocationRecord,
  PublicProfile,
  ServerSettings,
  WebPushSubscriptionRecord,
} from '../records/account.ts';

/** Routes for profiles, account data and public settings. */
export interface AccountRoutes {
  '/users/:idOrHandle/profile': { GET: { answer: PublicProfile } };
  '/users/me/changelog-version': {
    PATCH: { body: { version: string }; answer: { lastChangelogVersion: string } };
  };
  '/users/me/app-tutorial': { PATCH: { answer: object } };

  '/health': { GET: { answer: { status: string } } };
  '/settings': { GET: { answer: ServerSettings } };
  '/locations/provinces': { GET: { answer: readonly LocationRecord[] } };
  '/locations/provinces/:provinceId/cities': { GET: { answer: LocationRecord[] } };

  /** An empty key means that push is disabled. */
  '/push/vapid-public-key': { GET: { answer: { publicKey: string } } };
  '/push/web-subscription': {
    POST: { body: WebPushSubscriptionRecord; answer: object };
    DELETE: { body: { endpoint: string }; answer: object };
  };

  '/uploads/avatar': { POST: { answer: UploadResult } };
  '/uploads/avatar/delete': { POST: { body: { url: string }; answer: object } };
  '/uploads/chat-image': { POST: { answer: UploadResult } };
  '/uploads/chat-video': { POST: { answer: UploadResult } };
  '/uploads/chat-voice': { POST: { answer: UploadResult } };
  /** Returns a picture, for `img` elements. */
  '/uploads/image': { GET: { query: { url: string; w: number; h: number } } };
}

/** Files are uploaded as a form with the single field "file". */
export interface UploadResult {
  success: true;
  url: string;
}
