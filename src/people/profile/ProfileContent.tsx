/*
 * Lays out a profile: avatar with level badge, name and id, castle, biography, tiles, then
 * whatever the caller passes as children. For the user's own profile the session record is laid
 * over the requested one, so changes made in this session show at once. The avatar opens a gallery
 * whose deletions go through `deleteOwnPicture`, which updates both the session and the cached
 * profile.
 */
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { useStore } from 'zustand';
import { getAllAvatars } from '#core/hostMedia.ts';
import { sessionStore } from '#core/session/store.ts';
import { CastleView } from '#cosmetics/CastleView.tsx';
import type { PublicProfile } from '#rules/records/account.ts';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { UserAvatar } from '../avatar/UserAvatar.tsx';
import { LevelBadge } from '../LevelBadge.tsx';
import { displayNameOf } from '../names.ts';
import { CastleBackdrop } from './CastleBackdrop.tsx';
import { CopyableUserId } from './CopyableUserId.tsx';
import { deleteOwnPicture } from './ownPictures.ts';
import { ProfileTiles } from './ProfileTiles.tsx';

interface ProfileContentProps {
  profile: PublicProfile;
  /** The id with which the profile was requested. */
  profileKey: string;
  /**
   * Enables deletion in the gallery and the overlay of session data.
   */
  isOwn: boolean;
  /** Shown at the end of the first row. */
  actions?: ReactNode;
  children?: ReactNode;
}

export function ProfileContent({ profile, profileKey, isOwn, actions, children }: ProfileContentProps) {
  const cache = useQueryClient();
  // Subscribing to the store redraws the view when the session's user changes, for example after a
  // picture was deleted.
  const viewer = useStore(sessionStore, (state) => state.user);
  const [isGalleryOpen, setIsGalleryOpen] = useState(false);
  // The session's own record is newer than the requested profile.
  const shown = isOwn && viewer ? { ...profile, ...viewer } : profile;
  // The gallery gets this same array, so the index it reports on deletion points at the right
  // picture. An empty list keeps the avatar click from opening the gallery.
  const pictures = getAllAvatars(shown.avatarUrl);

  return (
    <>
      <header className="flex items-start gap-2">
        <div className="shrink-0 text-center">
          <div className="relative">
            <UserAvatar
              avatarUrl={shown.avatarUrl}
              userId={profile.id}
              alt={profile.userId}
              size="lg"
              hasSubscription={isOwn ? undefined : profile.hasActiveSubscription}
              onClick={() => pictures.length > 0 && setIsGalleryOpen(true)}
            />
            <LevelBadge score={shown.xp} size="lg" className="absolute! -right-3 -bottom-3 z-20" />
          </div>
          <p className="mt-2.5 text-sm font-bold text-white/85">
            {profile.age === null ? '—' : `${profile.age} ساله`}
          </p>
        </div>
        <div className="min-w-0 flex-1 pt-1.5">
          <h3
            dir="auto"
            className="line-clamp-4 text-right text-base leading-5.5 font-extrabold wrap-anywhere"
          >
            {displayNameOf(profile)}
          </h3>
          <CopyableUserId userId={profile.userId} className="text-[11px] text-white/75" />
        </div>
        {actions}
      </header>
      <CastleBackdrop className="-mt-2">
        <CastleView
          level={shown.castleLevel || 1}
          xpMinerLevel={shown.xpMinerLevel}
          gemMinerLevel={shown.gemMinerLevel}
          hideBase
        />
      </CastleBackdrop>
      <p className="rounded-2xl bg-white/8 px-4 py-3 text-center leading-7 font-bold text-balance whitespace-pre-line wrap-anywhere">
        {shown.bio?.trim() || 'بیوگرافی ثبت نشده'}
      </p>
      <ProfileTiles profile={profile} />
      {children}
      {isGalleryOpen && (
        <ImageGallery
          images={pictures}
          canDelete={isOwn}
          onClose={() => setIsGalleryOpen(false)}
          onDelete={async (index) => {
            // A failed deletion rejects here, so the next line is skipped and the gallery stays
            // open.
            const left = await deleteOwnPicture(cache, profileKey, pictures, index);
            // With pictures left the gallery stays open on the shorter list; after the last one
            // there is nothing to show.
            if (left === 0) setIsGalleryOpen(false);
          }}
        />
      )}
    </>
  );
}
