import { useEffect, useRef, useState } from 'react';
import { framePixels, loadFramePlayer } from './framePlayer.ts';

interface AvatarLottieFrameProps {
  /** Asset key of the dotLottie file. */
  src: string;
  animated: boolean;
}

/** Fills its parent with the frame. Throws while rendering when the frame cannot be played. */
export default function AvatarLottieFrame({ src, animated }: AvatarLottieFrameProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [failure, setFailure] = useState<unknown>(null);

  useEffect(() => {
    let isCurrent = true;
    let hide = () => {};
    loadFramePlayer(src, animated)
      .then((player) => {
        if (isCurrent && canvas.current) hide = player.show(canvas.current);
      })
      .catch((error: unknown) => {
        if (isCurrent) setFailure(error);
      });
    return () => {
      isCurrent = false;
      hide();
    };
  }, [src, animated]);

  if (failure) throw failure;
  return <canvas ref={canvas} width={framePixels} height={framePixels} className="size-full" />;
}
