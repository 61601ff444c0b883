import { useEffect, useRef, useState } from 'react';
import { createChatMediaFloor } from '#core/audio/chatMediaFloor.ts';
import { DELETED_HOST_MEDIA_URL } from '#core/hostMedia.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

export function ChatVideoPlayer({ url }: { url: string }) {
  const video = useRef<HTMLVideoElement>(null);
  const [floor] = useState(() => createChatMediaFloor(() => video.current?.pause()));
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  useEffect(() => floor.leave, [floor]);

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
      onPlay={floor.take}
      onPlaying={floor.take}
      onPause={floor.leave}
      onEnded={floor.leave}
      onEmptied={floor.leave}
      onError={() => {
        floor.leave();
        setFailedUrl(url);
      }}
    />
  );
}
