import { mediaUrl } from '#media/mediaUrl.ts';
import { API_BASE_URL, isLoopbackHost, isUploadHost, parseUrl } from './addresses.ts';

/** Shown in place of pictures and videos that were deleted on the server. */
export const DELETED_HOST_MEDIA_URL = mediaUrl('src/assets/avatars/deleted.jpg');

/** Changes http links to the upload hosts to https, except on loopback hosts, which may not support it. */
export function secureHostMediaUrl(text: string): string {
  const link = text.trim();
  const url = parseUrl(link);
  if (url?.protocol !== 'http:' || !isUploadHost(url.hostname) || isLoopbackHost(url.hostname)) return link;
  return link.replace(/^http:/i, 'https:');
}

/** Messages play and show only files that the server has accepted as chat uploads. */
export function isChatUploadUrl(text: string): boolean {
  const url = parseUrl(text);
  return (
    (url?.protocol === 'http:' || url?.protocol === 'https:') &&
    isUploadHost(url.hostname) &&
    url.pathname.includes('/Nuvaro/chat_upload/')
  );
}

/** URL of a smaller copy of an uploaded picture; other URLs are returned unchanged. */
export function getThumbnailUrl(text: string, width = 160, height = 160, quality = 60): string {
  const link = secureHostMediaUrl(text);
  const url = parseUrl(link);
  if (!url || !isUploadHost(url.hostname)) return link;
  const query = new URLSearchParams({
    url: link,
    w: String(Math.max(16, Math.round(width))),
    h: String(Math.max(16, Math.round(height))),
    q: String(Math.min(90, Math.max(10, Math.round(quality)))),
  });
  return `${API_BASE_URL}/uploads/image?${query}`;
}

/** A user's `avatarUrl`: the URLs of all their pictures, joined by commas, the current one first. */
export type AvatarField = string | null | undefined;

export const getAllAvatars = (field: AvatarField): string[] =>
  (field ?? '').split(',').map(secureHostMediaUrl).filter(Boolean);

export const getPrimaryAvatar = (field: AvatarField): string | null => getAllAvatars(field)[0] ?? null;

export function getAvatarPreviewUrl(field: AvatarField): string | null {
  const primary = getPrimaryAvatar(field);
  return primary && getThumbnailUrl(primary);
}

export function withNewPrimaryAvatar(field: AvatarField, url: string): string {
  const primary = secureHostMediaUrl(url);
  return [primary, ...getAllAvatars(field).filter((avatar) => avatar !== primary)].join(',');
}
