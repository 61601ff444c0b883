import type { SyntheticEvent } from 'react';
import {
  type AvatarField,
  DELETED_HOST_MEDIA_URL,
  getAvatarPreviewUrl,
  getPrimaryAvatar,
} from '#core/hostMedia.ts';
import { resolveAssetUrl } from '#media/assetManager.ts';
import { defaultAvatarUrl } from '#people/avatar/avatarPicture.ts';

const mostRetries = 3;
const retryStepMs = 400;

/** The address of the same picture, which the browser has not cached. */
const freshUrl = (url: string) => `${url}${url.includes('?') ? '&' : '?'}_=${Date.now()}`;

/**
 * Handles an error of the image element that shows an account's preview picture: loads the full picture, then both again
 * after growing pauses, and in the end a placeholder. The element keeps how far it has come, so each picture needs one
 * of its own.
 */
export function avatarImageFallback(
  { currentTarget: image }: SyntheticEvent<HTMLImageElement>,
  avatarField: AvatarField,
) {
  const { dataset } = image;
  const stage = dataset.avatarFallback ?? 'thumb';
  const retries = Number(dataset.avatarRetry ?? 0);
  const full = getPrimaryAvatar(avatarField);
  const again = getAvatarPreviewUrl(avatarField) ?? full;
  if (stage === 'thumb' && full) {
    dataset.avatarFallback = 'full';
    image.src = full;
  } else if (retries < mostRetries && again) {
    dataset.avatarRetry = String(retries + 1);
    dataset.avatarFallback = 'thumb';
    setTimeout(
      () => {
        if (image.isConnected) image.src = freshUrl(again);
      },
      retryStepMs * (retries + 1),
    );
  } else if (stage !== 'default') {
    dataset.avatarFallback = 'default';
    image.src = resolveAssetUrl(full ? DELETED_HOST_MEDIA_URL : defaultAvatarUrl);
  }
}
