/*
 * Builds the profile page: a card of the user's data, a card for the pictures and a sign-out
 * button. The session store supplies user, loading status and error, and the page returns early
 * with a short notice while there is no user to show. The picture card keeps its own success
 * message, while failures reach it from the session as a prop.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { sessionStore } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { CopyableUserId } from '#people/profile/CopyableUserId.tsx';
import { getXpLevelInfo } from '#rules/experience.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { FormMessage } from '#ui/text/FormMessage.tsx';
import { formatNumber } from '#ui/text/format.ts';
import { AvatarUploadButton } from './avatar/AvatarUploadButton.tsx';
import { ProfileFieldTile } from './ProfileFieldTile.tsx';
import { useOwnPictures } from './useOwnPictures.ts';
import { useSignOut } from './useSignOut.ts';

/**
 * Shared by the notices and both cards, so that the page keeps one look in each state.
 */
const cardLook = 'rounded-3xl bg-cream p-4 text-ink shadow-[0_4px_0_rgb(13_55_101/55%)]';

/** Content of the profile page. */
export function OwnProfile() {
  // Read without a selector, so any change of the session store renders the page again.
  const { error, status, user } = useStore(sessionStore);
  // Called before the early returns below, because React needs the same hooks in the same order on
  // each render. No callback is passed, as there is no dialog to close here.
  const { isImpersonating, isLeaving, leave } = useSignOut();
  // Loading is tested first: a missing user means "not found" only once loading is over.
  if (status === 'loading') return <p className={`${cardLook} m-4 text-center`}>Loading...</p>;
  if (!user) return <p className={`${cardLook} m-4 text-center`}>User not found.</p>;

  // The last button calls `leave` at once, without the question that the profile sheet asks first.
  // Its label depends on two flags, impersonating and leaving, which make four texts, and it is
  // disabled while leaving so that a second tap does nothing.
  return (
    <div className="mx-auto flex max-w-[30rem] flex-col gap-3 p-4 pb-8">
      <section className={cardLook}>
        <p className="text-xs font-bold text-ink/70">نام</p>
        <h1 className="text-xl leading-8 font-extrabold wrap-anywhere">
          <bdi>{displayNameOf(user)}</bdi>
        </h1>
        <CopyableUserId userId={user.userId} className="text-sm font-bold text-ink/70" />
        <dl className="mt-2 grid grid-cols-2 gap-2">
          <ProfileFieldTile label="نام" value={user.fullName} />
          <ProfileFieldTile
            label="آیدی کاربری"
            value={<CopyableUserId userId={user.userId} showAtSign={false} className="text-sm" />}
          />
          <ProfileFieldTile label="سن" value={user.age} />
          <ProfileFieldTile label="شهر" value={user.city} />
          <ProfileFieldTile label="استان" value={user.province} />
          <ProfileFieldTile label="Level" value={getXpLevelInfo(user.xp).level} />
          <ProfileFieldTile label="Gem" value={formatNumber(user.gem)} className="col-span-2" />
        </dl>
      </section>
      <PictureSection userId={user.id} error={error} />
      <Button3D
        text={
          isImpersonating
            ? isLeaving
              ? 'Returning...'
              : 'Return to panel'
            : isLeaving
              ? 'Logging out...'
              : 'Logout'
        }
        color="red"
        height="46px"
        disabled={isLeaving}
        onClick={leave}
      />
    </div>
  );
}

function PictureSection({ userId, error }: { userId: UserId; error: string | null }) {
  // Filled by `useOwnPictures` and shown as a success; null shows no message.
  const [status, setStatus] = useState<string | null>(null);
  // The address comes from the hook rather than from the session user, so that picture, count and
  // gallery share one source.
  const { avatarUrl, gallery, isUploading, openGallery, pictures, uploadHandlers } =
    useOwnPictures(setStatus);
  // With no pictures a tap on the avatar does nothing, and the count is left out. A null `error`
  // skips the translation and is passed on as it is.
  return (
    <section className={`${cardLook} flex flex-col items-center gap-3`}>
      <h2 className="font-display text-xl">تصویر پروفایل</h2>
      <span className="relative">
        <UserAvatar
          avatarUrl={avatarUrl}
          userId={userId}
          size="xl"
          isLoading={isUploading}
          onClick={() => pictures.length > 0 && openGallery()}
        />
        {pictures.length > 0 && (
          <span className="pointer-events-none absolute -bottom-2 left-1/2 z-20 -translate-x-1/2 rounded-full border-2 border-white bg-[#2b86e8] px-2 text-xs font-extrabold whitespace-nowrap text-white">
            {pictures.length} عکس
          </span>
        )}
      </span>
      <AvatarUploadButton {...uploadHandlers} />
      <FormMessage kind="error" text={error && translateServerMessage(error)} />
      <FormMessage kind="success" text={status} />
      {gallery && <ImageGallery {...gallery} />}
    </section>
  );
}
