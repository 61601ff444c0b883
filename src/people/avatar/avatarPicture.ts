import { type SyntheticEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  isAvatarUrlKnownMissing,
  peekCachedAvatarUrl,
  peekLastAvatarUrlForUser,
  rememberAvatarUrlForUser,
  resolveAvatarDisplayUrl,
} from '#core/avatarCache.ts';
import {
  type AvatarField,
  DELETED_HOST_MEDIA_URL,
  getAvatarPreviewUrl,
  getPrimaryAvatar,
} from '#core/hostMedia.ts';
import { resolveAssetUrl } from '#media/assetManager.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import type { UserReference } from '#rules/records/ids.ts';

export const defaultAvatarUrl = mediaUrl('src/assets/avatars/default.png');

const mostRetries = 2;
const retryStepMs = 400;

const defaultPicture = () => resolveAssetUrl(defaultAvatarUrl) || defaultAvatarUrl;
const deletedPicture = () => resolveAssetUrl(DELETED_HOST_MEDIA_URL) || DELETED_HOST_MEDIA_URL;

/** The last picture of this user in memory, shown until a new one has loaded. */
function peekLastPicture(userId: UserReference | undefined): string | null {
  const last = userId ? peekLastAvatarUrlForUser(userId) : null;
  return last && peekCachedAvatarUrl(last);
}

/**
 * Returns the `src` of an avatar's image element and its error handler. After an error it alternates between preview
 * and full picture, three times, before it shows the default picture.
 */
export function useAvatarPicture(avatarField: AvatarField, userId: UserReference | undefined) {
  const primary = getPrimaryAvatar(avatarField);
  const preview = getAvatarPreviewUrl(avatarField);
  const source = preview ?? primary;
  const [shown, setShown] = useState(defaultPicture);
  /** Source that was last shown or found missing. */
  const lastSource = useRef<string | null>(null);
  /** Incremented when the source changes, so that responses for an earlier one are ignored. */
  const generation = useRef(0);
  const retryTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useLayoutEffect(() => {
    generation.current += 1;
    const started = generation.current;
    const isCurrent = () => generation.current === started;
    clearTimeout(retryTimer.current);
    const showMissing = () => {
      if (!isCurrent()) return;
      lastSource.current = source;
      setShown(deletedPicture());
    };

    if (!source) {
      lastSource.current = null;
      setShown(defaultPicture());
      return;
    }
    if (isAvatarUrlKnownMissing(source)) return showMissing();

    const ready = peekCachedAvatarUrl(source) ?? peekLastPicture(userId);
    if (ready) setShown(ready);
    else if (lastSource.current === null || lastSource.current === source) setShown(defaultPicture());

    resolveAvatarDisplayUrl(source, { onMissing: showMissing }).then((result) => {
      if (!isCurrent()) return;
      if (result.status === 'missing') showMissing();
      if (result.status !== 'ok') return;
      lastSource.current = source;
      if (userId) rememberAvatarUrlForUser(userId, source);
      setShown(result.displayUrl);
    });
  }, [source, userId]);

  useEffect(
    () => () => {
      generation.current += 1;
      clearTimeout(retryTimer.current);
    },
    [],
  );

  const tryAgain = async (url: string, image: HTMLImageElement) => {
    const started = generation.current;
    const result = await resolveAvatarDisplayUrl(url);
    if (generation.current !== started) return;
    if (result.status === 'ok') {
      // React does not set an unchanged `src`; setting it here makes the browser load it again.
      if (image.src === result.displayUrl) image.src = result.displayUrl;
      setShown(result.displayUrl);
    } else setShown(result.status === 'missing' ? deletedPicture() : defaultPicture());
  };

  const handleError = ({ currentTarget: image }: SyntheticEvent<HTMLImageElement>) => {
    if (shown === defaultPicture() || shown === deletedPicture()) return;
    const { dataset } = image;
    const retries = Number(dataset.avatarRetry ?? 0);
    if ((dataset.avatarFallback ?? 'thumb') === 'thumb' && primary && preview && primary !== preview) {
      dataset.avatarFallback = 'full';
      void tryAgain(primary, image);
    } else if (retries < mostRetries && source && !isAvatarUrlKnownMissing(source)) {
      dataset.avatarRetry = String(retries + 1);
      dataset.avatarFallback = 'thumb';
      retryTimer.current = setTimeout(() => void tryAgain(source, image), retryStepMs * (retries + 1));
    } else {
      dataset.avatarFallback = 'default';
      setShown(source && isAvatarUrlKnownMissing(source) ? deletedPicture() : defaultPicture());
    }
  };

  return { shown, handleError };
}
