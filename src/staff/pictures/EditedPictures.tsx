/*
 * Shows an account's main picture with a count, an upload button and a gallery for deleting. The
 * pictures travel as one field that getAllAvatars splits into a list, and each change goes back
 * through save as a new field. Nothing is changed locally: the view follows when the caller passes
 * the new avatarUrl. A failed addition is reported through onError, whereas a failed deletion is
 * thrown back to the gallery.
 */
import { useState } from 'react';
import {
  type AvatarField,
  getAllAvatars,
  getAvatarPreviewUrl,
  withNewPrimaryAvatar,
} from '#core/hostMedia.ts';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postUploadsAvatarDelete } from '#core/rest/uploads.ts';
import { readSessionToken } from '#core/session/store.ts';
import { resolveAssetUrl } from '#media/assetManager.ts';
import { defaultAvatarUrl } from '#people/avatar/avatarPicture.ts';
import { AvatarUploadButton } from '#social/profile/avatar/AvatarUploadButton.tsx';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { avatarImageFallback } from './avatarImageFallback.ts';

interface EditedPicturesProps {
  /** "user" or "bot", for the console. */
  owner: 'user' | 'bot';
  avatarUrl: AvatarField;
  /**
   * Held by the caller and set through onUploadingChange. While it is true, the picture cannot be
   * clicked and a spinner covers it.
   */
  isUploading: boolean;
  onUploadingChange: (isUploading: boolean) => void;
  /** Saves the account's new pictures, joined by commas. */
  save: (avatarUrl: string | null, token: string) => Promise<void>;
  onError: (message: string) => void;
}

/**
 * The words for the Persian messages; the English key itself goes into the console text.
 */
const ownerWords = { user: 'کاربر', bot: 'ربات' };

/** The pictures of an account in the dialog that edits it. Their changes are saved at once. */
export function EditedPictures({
  owner,
  avatarUrl,
  isUploading,
  onUploadingChange,
  save,
  onError,
}: EditedPicturesProps) {
  const [isGalleryOpen, setGalleryOpen] = useState(false);
  // True from a failed load until the next successful one; meanwhile the image is transparent.
  const [isBroken, setBroken] = useState(false);
  const pictures = getAllAvatars(avatarUrl);
  const word = ownerWords[owner];

  // Called after the upload has succeeded, with the new picture's URL and a token. It puts that
  // URL into the account's field and saves it. Errors end here, so the upload button does not
  // learn of a failed save.
  const addPicture = async (url: string, token: string) => {
    try {
      await save(withNewPrimaryAvatar(avatarUrl, url), token);
      showToast(`تصویر ${word} ذخیره شد`, 'success');
    } catch (error) {
      onError(messageOf(error, `ذخیره تصویر ${word} ناموفق بود`));
    }
  };

  const deletePicture = async (index: number) => {
    // Compares positions and not URLs, so if the same picture is listed twice, deleting one leaves
    // the other.
    const left = pictures.filter((_, position) => position !== index);
    const removed = pictures[index];
    const token = readSessionToken();
    try {
      // The file goes first. If the host refuses, save is not reached and the account keeps its
      // list as it was.
      if (removed) await postUploadsAvatarDelete(token, removed);
      // Deleting the last picture leaves an empty text, which is saved as null. With pictures a, b
      // and c, deleting index 1 saves "a,c".
      await save(left.join(',') || null, token);
    } catch (error) {
      console.error(`Failed to update ${owner} avatar or delete from host`, error);
      // Thrown again so that the promise given to the gallery rejects; otherwise the deletion
      // would look successful there.
      throw error;
    }
    // Reached only after a successful save. An empty gallery has nothing to show, so it closes.
    if (left.length === 0) setGalleryOpen(false);
  };

  return (
    <div className="relative size-20 shrink-0">
      <button
        type="button"
        disabled={isUploading || pictures.length === 0}
        className="size-full overflow-hidden rounded-2xl border-3 border-white bg-deep shadow-md disabled:cursor-default"
        onClick={() => setGalleryOpen(true)}
      >
        <img
          key={avatarUrl}
          src={getAvatarPreviewUrl(avatarUrl) ?? resolveAssetUrl(defaultAvatarUrl)}
          alt={`آواتار ${word}`}
          draggable={false}
          // Else the browser's sign for a broken picture stands here during the pauses between the attempts.
          className={joinClasses('size-full object-cover', isBroken && 'opacity-0')}
          onLoad={() => setBroken(false)}
          onError={(event) => {
            // Hides the image before the fallback handles the event; onLoad shows it again as soon
            // as a picture loads.
            setBroken(true);
            avatarImageFallback(event, avatarUrl);
          }}
        />
      </button>
      {pictures.length > 0 && !isUploading && (
        <span className="pointer-events-none absolute -top-1.5 -right-1.5 grid size-6 place-items-center rounded-full bg-deep text-xs font-bold text-white ring-2 ring-white">
          {pictures.length}
        </span>
      )}
      {isUploading && (
        <span
          role="status"
          aria-busy="true"
          aria-label={`در حال آپلود تصویر ${word}`}
          className="absolute inset-0 grid place-items-center rounded-2xl bg-ink/55"
        >
          <span className="size-7 animate-spin rounded-full border-3 border-white/35 border-t-white" />
        </span>
      )}
      <AvatarUploadButton
        variant="icon"
        className="absolute! -bottom-1.5 -left-1.5"
        onUploadingChange={onUploadingChange}
        onUploadSuccess={addPicture}
        onUploadError={onError}
      />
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
