import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useStore } from 'zustand';
import { getAllAvatars } from '#core/hostMedia.ts';
import { sessionStore } from '#core/session/store.ts';
import { addOwnPicture, deleteOwnPicture } from '#people/profile/ownPictures.ts';

/** The signed-in user's pictures, and what the upload button and the gallery do with them. */
export function useOwnPictures(onStatus: (status: string | null) => void) {
  const cache = useQueryClient();
  const userId = useStore(sessionStore, ({ user }) => user?.id ?? '');
  const avatarUrl = useStore(sessionStore, ({ user }) => user?.avatarUrl);
  const [isUploading, setIsUploading] = useState(false);
  const [isGalleryOpen, setIsGalleryOpen] = useState(false);
  const pictures = getAllAvatars(avatarUrl);

  return {
    avatarUrl,
    pictures,
    isUploading,
    openGallery: () => setIsGalleryOpen(true),
    /** What the gallery needs while it is open. */
    gallery: isGalleryOpen && {
      images: pictures,
      canDelete: true,
      onClose: () => setIsGalleryOpen(false),
      onDelete: async (index: number) => {
        const left = await deleteOwnPicture(cache, userId, pictures, index);
        if (left === 0) setIsGalleryOpen(false);
      },
    },
    uploadHandlers: {
      onUploadSuccess: async (url: string) => {
        onStatus(null);
        try {
          await addOwnPicture(cache, url);
          onStatus('تصویر با موفقیت آپلود و ذخیره شد.');
        } catch {
          // The session's error, which the screen shows, says why it was not saved.
        }
      },
      onUploadError: (message: string) => {
        onStatus(null);
        alert(message);
      },
      onUploadingChange: setIsUploading,
    },
  };
}
