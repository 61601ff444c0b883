/*
 * Shows a user's current avatar with a count of their pictures, and opens a gallery where single
 * pictures can be deleted. All pictures live in the one `avatarUrl` field, joined by commas. A
 * deletion removes the file from the host, writes the shortened list to the user and hands the
 * stored value to the parent, whose new `user` prop then updates the view.
 */
import { useState } from 'react';
import { getAllAvatars } from '#core/hostMedia.ts';
import { patchAdminUser } from '#core/rest/staff/adminUsers.ts';
import { postUploadsAvatarDelete } from '#core/rest/uploads.ts';
import { useAvatarPicture } from '#people/avatar/avatarPicture.ts';
import type { AdminUserRecord } from '#runtime/rules/records/staffPeople.ts';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';

interface EditedPictureProps {
  user: AdminUserRecord;
  token: string;
  isUploading: boolean;
  onUploadingChange: (isUploading: boolean) => void;
  onChange: (avatarUrl: string | null) => void;
}

/** A user's pictures, whose changes are saved at once. */
export function EditedPicture({ user, token, isUploading, onChange }: EditedPictureProps) {
  const [isGalleryOpen, setGalleryOpen] = useState(false);
  const { shown, handleError } = useAvatarPicture(user.avatarUrl, undefined);
  // Derived from the prop on each render, so the count and the gallery follow the parent's record
  // and no copy is kept here.
  const pictures = getAllAvatars(user.avatarUrl);

  const deletePicture = async (index: number) => {
    // Filters by position: deleting index 1 of a, b, c leaves a, c, stored as 'a,c'. After the
    // last picture the joined text is empty and null is stored.
    const left = pictures.filter((_, position) => position !== index);
    const removed = pictures[index];
    try {
      // If this call fails, the patch is not sent and the user's record keeps the picture.
      if (removed) await postUploadsAvatarDelete(token, removed);
      const { avatarUrl } = await patchAdminUser(user.id, { avatarUrl: left.join(',') || null }, token);
      // Passes on the value the server answered with, not the locally joined one.
      onChange(avatarUrl);
      // An empty gallery has nothing to show, so it closes with the last picture.
      if (left.length === 0) setGalleryOpen(false);
    } catch (error) {
      console.error('Failed to update user avatar or delete from host', error);
      // Thrown again so that the gallery's `onDelete` promise rejects and the failure does not
      // look like a success.
      throw error;
    }
  };

  // The image is keyed by `avatarUrl`, so a changed list mounts a new element instead of reusing
  // one whose load may have failed.
  return (
    <div className="relative size-20 shrink-0">
      <button
        type="button"
        disabled={isUploading || pictures.length === 0}
        className="size-full overflow-hidden rounded-2xl border-3 border-white bg-deep shadow-md disabled:cursor-default"
        onClick={() => setGalleryOpen(true)}
      >
        <img
          key={user.avatarUrl}
          src={shown}
          alt="آواتار کاربر"
          draggable={false}
          className="size-full object-cover"
          onError={handleError}
        />
      </button>
      {pictures.length > 0 && !isUploading && (
        <span className="absolute -top-1.5 -right-1.5 grid size-6 place-items-center rounded-full bg-deep text-xs font-bold text-white ring-2 ring-white">
          {pictures.length}
        </span>
      )}
      {isUploading && (
        <span
          role="status"
          aria-busy="true"
          aria-label="در حال آپلود تصویر کاربر"
          className="absolute inset-0 grid place-items-center rounded-2xl bg-ink/55"
        >
          <span className="size-7 animate-spin rounded-full border-3 border-white/35 border-t-white" />
        </span>
      )}
      {isGalleryOpen && (
        <ImageGallery
          images={pictures}
          canDelete
          onDelete={deletePicture}
          onClose={() => setGalleryOpen(false)}
        />
      )}
    </div>
  );
}
