/*
 * Plays a video of the chat and ties its playback to the shared media focus, which is requested on
 * play and released when playback stops. After a loading error a picture takes the player's place.
 */
import { useEffect, useRef, useState } from 'react';
import { createChatMediaFocus } from '#core/audio/chatMediaFocus.ts';
import { DELETED_HOST_MEDIA_URL } from '#core/hostMedia.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

export function ChatVideoPlayer({ url }: { url: string }) {
  const video = useRef<HTMLVideoElement>(null);
  // Created once per player; the callback looks up the element only when called, as there is none
  // during the first render.
  const [focus] = useState(() => createChatMediaFocus(() => video.current?.pause()));
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  useEffect(() => focus.release, [focus]);

  // The failed address is kept instead of a flag, so a new url is tried again.
  if (failedUrl === url) {
    return (
      <AssetImage
        src={DELETED_HOST_MEDIA_URL}
        alt="این ویدیو حذف شده است"
        draggable={false}
        className="message-square object-cover"
      />
    );
  }
  return (
    <video
      ref={video}
      // Phones that load no frame in advance show the one at the given time.
      src={`${url}#t=0.001`}
      controls
      playsInline
      preload="metadata"
      className="message-square object-cover"
      onPlay={focus.request}
      onPlaying={focus.request}
      onPause={focus.release}
      onEnded={focus.release}
      onEmptied={focus.release}
      onError={() => {
        focus.release();
        setFailedUrl(url);
      }}
    />
  );
}
