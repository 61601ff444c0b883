/*
 * Lets the user pick a picture, compresses it, uploads it and hands the resulting URL to the
 * caller. A hidden file input does the picking, and either visible button merely clicks it. A
 * chosen file is first checked for a session and an image type; after that the busy state goes on,
 * and it goes off again whether the upload or the caller's own step succeeds or fails. Errors
 * reach the caller as ready-to-show texts.
 */
import { type ChangeEvent, useRef, useState } from 'react';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { postUploadsAvatar } from '#core/rest/uploads.ts';
import { sessionStore } from '#core/session/store.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { plusIconUrl } from '#ui/pictures/pictures.ts';
import { compressAvatarImage } from '../../compression/compressAvatarImage.ts';

interface AvatarUploadButtonProps {
  /** Receives the picture's URL and the token of the upload. Whatever it throws is reported like a failed upload. */
  onUploadSuccess: (url: string, token: string) => Promise<void> | void;
  /**
   * Receives a text for the user. For a failed upload it is called before
   * onUploadingChange(false).
   */
  onUploadError: (message: string) => void;
  /**
   * Called with true when an upload starts and with false when it ends; a refused file triggers
   * neither.
   */
  onUploadingChange?: (isUploading: boolean) => void;
  /**
   * Shortens the texts of the 'button' variant; the 'icon' variant has no visible text to shorten.
   */
  compact?: boolean;
  variant?: 'button' | 'icon';
  className?: string;
}

/** Uploads a picture as an avatar; the caller decides whose avatar it becomes. */
export function AvatarUploadButton({
  onUploadSuccess,
  onUploadError,
  onUploadingChange,
  compact = false,
  variant = 'button',
  className,
}: AvatarUploadButtonProps) {
  // Gives the visible buttons access to the hidden input.
  const picker = useRef<HTMLInputElement>(null);
  const [isUploading, setIsUploading] = useState(false);

  // Keeps the button's own state and the caller's in step; use it instead of calling
  // setIsUploading directly.
  const report = (uploading: boolean) => {
    setIsUploading(uploading);
    onUploadingChange?.(uploading);
  };
  // Takes the input out of the event at once, because React clears currentTarget after the
  // handler's synchronous part, and the reset in the finally block runs much later.
  const upload = async ({ currentTarget: input }: ChangeEvent<HTMLInputElement>) => {
    const file = input.files?.[0];
    if (!file) return;
    // Without this, choosing the same file again would be no change.
    const reset = () => {
      input.value = '';
    };
    const { token } = sessionStore.getState();
    // An empty type passes, since browsers leave it empty for formats they do not recognise; a
    // known type such as application/pdf is refused.
    if (!token || (file.type && !file.type.startsWith('image/'))) {
      reset();
      onUploadError(
        token ? 'فقط فایل تصویری قابل آپلود است.' : 'برای آپلود تصویر باید وارد حساب کاربری شوید.',
      );
      return;
    }
    report(true);
    try {
      // The token read before compression serves both the upload and the callback, so a session
      // change in between cannot split them across two accounts.
      const { url } = await postUploadsAvatar(token, await compressAvatarImage(file));
      // Awaited, so the button stays busy until the caller has finished and a rejection lands in
      // the catch below.
      await onUploadSuccess(url, token);
    } catch (error) {
      console.error('Upload error:', error);
      onUploadError(
        error instanceof ApiError
          ? translateServerMessage(error.message)
          : 'خطا در برقراری ارتباط با سرور آپلود',
      );
    } finally {
      report(false);
      reset();
    }
  };

  const open = () => picker.current?.click();
  // Idle text first, uploading text second; the index is chosen from isUploading where the text is
  // drawn.
  const texts = compact ? ['آپلود', '...'] : ['انتخاب و آپلود عکس جدید', 'در حال آپلود...'];
  return (
    <>
      <input ref={picker} type="file" accept="image/*" hidden onChange={upload} />
      {variant === 'icon' ? (
        <IconButton3D
          icon={plusIconUrl}
          iconAlt="آپلود تصویر پروفایل"
          size={28}
          disabled={isUploading}
          className={joinClasses('hit-area', className)}
          onClick={open}
        />
      ) : (
        <button
          type="button"
          disabled={isUploading}
          className={joinClasses(
            'press flex min-h-12 w-full items-center justify-center gap-2 rounded-2xl border-2 border-dashed border-[#1a5f9e]/60 bg-white/60 px-4 font-extrabold text-[#1a5f9e] disabled:opacity-70',
            className,
          )}
          onPointerDown={sinkWhilePressed}
          onClick={open}
        >
          {isUploading ? (
            <span className="size-5 animate-spin rounded-full border-[3px] border-current/30 border-t-current" />
          ) : (
            <svg viewBox="0 0 24 24" className="size-5" aria-hidden="true">
              <path
                d="M12 16V5M7 9.5 12 4.5l5 5M4.5 16v2.5a1.5 1.5 0 0 0 1.5 1.5h12a1.5 1.5 0 0 0 1.5-1.5V16"
                fill="none"
                stroke="currentColor"
                strokeWidth="2.6"
                strokeLinecap="round"
                strokeLinejoin="round"
              />
            </svg>
          )}
          {texts[isUploading ? 1 : 0]}
        </button>
      )}
    </>
  );
}
