/*
 * Shows the signed-in user's profile in a dialog and leads from there to the frame picker, the
 * sign-out question, the edit form and the shop. The user comes from the session store, the frame
 * from the inventory and the subscription. `part` tells which side dialog is on top of, or in
 * place of, the sheet, while the edit form has its own flag because it outlives the sheet. The
 * buttons only set this state; the dialogs at the end of the tree follow it.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { sessionStore } from '#core/session/store.ts';
import { AvatarFrameOverlay } from '#people/avatar/AvatarFrameOverlay.tsx';
import { avatarFrames, resolveAvatarFrameId } from '#people/avatar/avatarFrames.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { useAvatarFrameInventory } from '#people/avatar/userAppearance.ts';
import { displayNameOf } from '#people/names.ts';
import { CopyableUserId } from '#people/profile/CopyableUserId.tsx';
import { addOwnPicture } from '#people/profile/ownPictures.ts';
import { useHasActiveSubscription } from '#people/subscription.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFoot } from '#ui/dialogs/DialogFoot.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { Chevron } from '#ui/pictures/Chevron.tsx';
import { AvatarFramePicker } from './avatar/AvatarFramePicker.tsx';
import { AvatarUploadButton } from './avatar/AvatarUploadButton.tsx';
import { ProfileEditDialog } from './ProfileEditDialog.tsx';
import { ProfileFieldTile } from './ProfileFieldTile.tsx';
import { SignOutDialog } from './SignOutDialog.tsx';
import { useSignOut } from './useSignOut.ts';

interface MyProfileSheetProps {
  open: boolean;
  /**
   * Also called when the edit form or the shop takes over. It should only turn `open` off:
   * unmounting the sheet would take the edit form with it.
   */
  onClose: () => void;
}

/** The signed-in user's own profile. Keep it mounted while it is closed: the edit form opens when it closes. */
export function MyProfileSheet({ open, onClose }: MyProfileSheetProps) {
  const navigate = useNavigate();
  const user = useStore(sessionStore, (session) => session.user);
  const isSignedIn = useIsSignedIn();
  // Goes before the check for a user, so that "not found" is not shown while the session is still
  // being fetched.
  const isLoading = useStore(sessionStore, ({ status }) => status === 'loading');
  // Undefined until it has arrived, which is why each read below allows for a missing inventory.
  const inventory = useAvatarFrameInventory(open).data;
  const hasSubscription = useHasActiveSubscription(open);
  // `frames` replaces the main dialog, `signOut` lies over it, and null leaves the main dialog
  // alone.
  const [part, setPart] = useState<'frames' | 'signOut' | null>(null);
  // Kept apart from `part`, which `close` resets, and not tied to `open`: the form is shown just
  // when the sheet is gone.
  const [isEditing, setIsEditing] = useState(false);
  // Has to be a key of `avatarFrames` even without an inventory, since the button falls back to
  // the name stored under that key.
  const frameId = resolveAvatarFrameId(inventory?.selections.avatar_frame, hasSubscription);

  const close = () => {
    // State survives closing because the component stays mounted. Without the reset, a sheet
    // closed from the picker would open at the picker the next time.
    setPart(null);
    onClose();
  };
  const { isImpersonating, isLeaving, leave } = useSignOut(close);
  /** False as soon as the user has signed out, so that the dialogs fade out with their last content. */
  const isShown = open && !(isLeaving && user === null);
  // The session has a single `error`, which the profile page and the edit form display as well.
  // Clearing it on opening keeps an old failure from turning up in a later form.
  useEffect(() => {
    if (open) sessionStore.getState().clearError();
  }, [open]);

  // The main dialog hides for the picker and returns when `part` goes back to null, but stays open
  // beneath the sign-out question. The picker needs a user's id, so it is rendered only while
  // there is one.
  return (
    <>
      <AppDialog open={isShown && part !== 'frames'} onClose={close} title="نمایه پروفایل">
        {isLoading && <DialogNote text="در حال بارگذاری..." />}
        {!isLoading && !user && <DialogNote text="کاربر پیدا نشد." />}
        {!isLoading && user && (
          <>
            <OwnHeader user={user} />
            {isSignedIn && (
              <FrameButton
                frameId={frameId}
                name={inventory?.items.find(({ id }) => id === frameId)?.name ?? avatarFrames[frameId].name}
                onClick={() => setPart('frames')}
              />
            )}
            <dl className="mt-2.5 grid grid-cols-2 gap-2">
              <ProfileFieldTile label="نام" value={user.fullName} />
              <ProfileFieldTile label="سن" value={user.age} />
              <ProfileFieldTile label="استان" value={user.province} />
              <ProfileFieldTile label="شهر" value={user.city} />
              <ProfileFieldTile label="بیوگرافی" value={user.bio} className="col-span-2" />
            </dl>
            <DialogFoot>
              <div className="flex w-full gap-2.5">
                <Button3D
                  text="ویرایش اطلاعات"
                  color="yellow"
                  height="44px"
                  className="flex-[1.2]"
                  textClassName="text-lg whitespace-nowrap"
                  onClick={() => {
                    // React batches the two updates of this click, so the sheet closes and the
                    // form opens in the same render.
                    close();
                    setIsEditing(true);
                  }}
                />
                <Button3D
                  text={isLeaving ? '...' : isImpersonating ? 'بازگشت به پنل' : 'خروج'}
                  color="red"
                  height="44px"
                  className="flex-1"
                  textClassName="text-lg whitespace-nowrap"
                  disabled={isLeaving}
                  onClick={() => setPart('signOut')}
                />
              </div>
            </DialogFoot>
          </>
        )}
      </AppDialog>
      <SignOutDialog
        open={isShown && part === 'signOut'}
        isImpersonating={isImpersonating}
        isLeaving={isLeaving}
        onClose={() => setPart(null)}
        onConfirm={leave}
      />
      {isSignedIn && user && (
        <AvatarFramePicker
          open={open && part === 'frames'}
          userId={user.id}
          activeFrameId={frameId}
          hasSubscription={hasSubscription}
          inventory={inventory}
          onClose={() => setPart(null)}
          onShopClick={() => {
            // Closes the whole sheet, not just the picker, so that neither is left open over the
            // shop.
            close();
            navigate('/shop');
          }}
        />
      )}
      <ProfileEditDialog open={isEditing && user !== null} onClose={() => setIsEditing(false)} />
    </>
  );
}

/** Picture, name and public handle. */
function OwnHeader({ user }: { user: UserRecord }) {
  // Lets a finished upload be added to the cached list of own pictures through `addOwnPicture`.
  const cache = useQueryClient();
  // Set by the upload button and read by the avatar beside it, which shows the loading state; this
  // is the only link between the two.
  const [isUploading, setIsUploading] = useState(false);
  // Rendered inside `bdi`, because a Latin name in right-to-left text would otherwise disturb the
  // order of what surrounds it.
  const name = displayNameOf(user);
  return (
    <header className="flex items-center gap-3.5">
      <span className="relative shrink-0">
        <UserAvatar
          avatarUrl={user.avatarUrl}
          userId={user.id}
          alt={`${name} avatar`}
          size="lg"
          isLoading={isUploading}
          interactive={false}
        />
        <AvatarUploadButton
          variant="icon"
          className="absolute! -bottom-1.5 -left-1.5 z-20"
          onUploadSuccess={(url) => addOwnPicture(cache, url)}
          onUploadError={(message) => alert(message)}
          onUploadingChange={setIsUploading}
        />
      </span>
      <div className="min-w-0 flex-1">
        <p className="text-xs font-bold text-ink/70">نام</p>
        <p className="line-clamp-2 text-lg leading-7 font-extrabold wrap-anywhere">
          <bdi>{name}</bdi>
        </p>
        <CopyableUserId userId={user.userId} className="text-sm font-bold text-ink/70" />
      </div>
    </header>
  );
}

interface FrameButtonProps {
  /**
   * A key of the built-in table, not any string, so that a lookup of the frame's look cannot miss.
   */
  frameId: keyof typeof avatarFrames;
  name: string;
  onClick: () => void;
}

/**
 * An `aria-label` replaces the button's content for screen readers, so the label repeats the
 * frame's name, which would otherwise be seen but not heard.
 */
function FrameButton({ frameId, name, onClick }: FrameButtonProps) {
  return (
    <button
      type="button"
      aria-label={`انتخاب فریم آواتار، فریم فعلی ${name}`}
      className="press mt-3.5 flex min-h-15 w-full items-center gap-3 rounded-2xl border-2 border-[#1a5f9e]/25 bg-white/80 px-3 py-1.5 text-start"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <span className="relative size-11 shrink-0">
        <AvatarFrameOverlay frameId={frameId} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block text-xs font-bold text-ink/70">فریم فعلی</span>
        <span className="block truncate font-extrabold">{name}</span>
      </span>
      <Chevron className="size-5 text-[#1a5f9e]" />
    </button>
  );
}
