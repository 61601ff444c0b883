/*
 * Draws the user's picture as a square button that opens the gallery, with an upload button at its
 * corner. Pictures, upload state and gallery come from `useOwnPictures`, and its messages go to
 * the caller through `onStatus`, as no text is shown here.
 */
import { getAvatarPreviewUrl } from '#core/hostMedia.ts';
import { defaultAvatarUrl } from '#people/avatar/avatarPicture.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { AvatarUploadButton } from './avatar/AvatarUploadButton.tsx';
import { useOwnPictures } from './useOwnPictures.ts';

/** The user's current picture, with upload button; a tap opens all pictures. */
export function OwnPictureSquare({ onStatus }: { onStatus: (status: string | null) => void }) {
  const { avatarUrl, gallery, isUploading, openGallery, pictures, uploadHandlers } = useOwnPictures(onStatus);
  // Without a preview address the default avatar is drawn from the app's own assets.
  const preview = getAvatarPreviewUrl(avatarUrl);
  // False during an upload too, which disables the button and hides the count until the upload is
  // over.
  const hasGallery = pictures.length > 0 && !isUploading;
  const look = 'size-full object-cover';

  // The upload button is a sibling of the picture button, since HTML does not allow a button
  // inside another. The count also lies over the picture, and ignores the pointer so that a tap on
  // it reaches the button below.
  return (
    <div className="relative mx-auto size-24">
      <button
        type="button"
        aria-label="تصاویر پروفایل"
        disabled={!hasGallery}
        className="press relative size-full overflow-hidden rounded-3xl border-[3px] border-[#1a5f9e] bg-deep"
        onPointerDown={sinkWhilePressed}
        onClick={openGallery}
      >
        {preview ? (
          <HostMediaImage src={preview} alt="آواتار" className={look} />
        ) : (
          <AssetImage src={defaultAvatarUrl} alt="آواتار" draggable={false} className={look} />
        )}
        {isUploading && (
          <span
            role="status"
            aria-label="در حال آپلود تصویر پروفایل"
            className="absolute inset-0 flex items-center justify-center bg-ink/45"
          >
            <span className="size-8 animate-spin rounded-full border-[3px] border-white/35 border-t-white" />
          </span>
        )}
      </button>
      {hasGallery && (
        <span className="pointer-events-none absolute -top-2 -right-2 flex h-6 min-w-6 items-center justify-center rounded-full border-2 border-white bg-[#2b86e8] px-1.5 text-xs font-extrabold text-white">
          {pictures.length}
        </span>
      )}
      <AvatarUploadButton variant="icon" className="absolute! -bottom-2 -left-2" {...uploadHandlers} />
      {gallery && <ImageGallery {...gallery} />}
    </div>
  );
}
