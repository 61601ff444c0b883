/*
 * Shows a chosen file at the end of the conversation while it is being uploaded, or after a lost
 * connection has stopped it. Both exported bubbles share one frame and fill it with either a
 * progress bar or two buttons. Pictures and videos appear as a blurred square preview, sounds as a
 * plain box. Sending again and dropping are left to callbacks; the only state here is the
 * preview's object URL.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { ChosenFile, PendingChatUpload, UnsentFile } from '../conversation.ts';

/**
 * Expects 0 to 100: 40 becomes scaleX(0.4), which grows from the left edge. The direction is set
 * here because the bubble around it runs from right to left.
 */
function Progress({ percent }: { percent: number }) {
  return (
    <div dir="ltr" className="flex items-center gap-2 text-sm font-bold text-white">
      <div
        role="progressbar"
        aria-label="در حال آپلود"
        aria-valuenow={percent}
        className="h-2 flex-1 overflow-hidden rounded-full bg-black/35"
      >
        <div
          className="h-full origin-left rounded-full bg-white transition-transform duration-300"
          style={{ transform: `scaleX(${percent / 100})` }}
        />
      </div>
      <span className="w-10 text-end">{percent}%</span>
    </div>
  );
}

/**
 * Slightly larger than its frame, so that the soft edge of the blur is clipped away.
 */
const pictureLook = 'size-full scale-105 object-cover blur-[3px]';

function Preview({ file, kind }: ChosenFile) {
  const [url, setUrl] = useState<string>();
  // Depends on the file alone: progress replaces the upload object again and again, but the Blob
  // stays the same and keeps its URL. The cleanup frees the URL when the file changes or the
  // bubble goes away.
  useEffect(() => {
    const objectUrl = URL.createObjectURL(file);
    setUrl(objectUrl);
    return () => URL.revokeObjectURL(objectUrl);
  }, [file]);
  // The effect runs after the first render, so there is no URL yet at that point.
  if (!url) return null;
  return kind === 'video' ? (
    <video src={url} muted playsInline className={pictureLook} />
  ) : (
    <img src={url} alt="" className={pictureLook} />
  );
}

interface FileBubbleProps {
  file: ChosenFile;
  note: string;
  children: ReactNode;
}

/** A chosen file that is no message yet, at the end of the conversation. */
function FileBubble({ children, file, note }: FileBubbleProps) {
  // Sounds have nothing to preview. Only music carries a file name, so a voice note shows just the
  // children.
  const isSound = file.kind === 'voice' || file.kind === 'music';
  return (
    <div dir="rtl" className="flex px-2 py-1">
      <div
        className={`rounded-3xl border-2 border-[#2a9cfa] bg-linear-135 from-[#227cf4] to-[#0652d3] p-2 text-white ${isSound ? 'w-[78%]' : 'w-56 max-w-[78%]'}`}
      >
        {isSound ? (
          <div className="p-1.5">
            {file.fileName && (
              <p dir="auto" className="mb-2 line-clamp-2 text-right text-sm font-bold break-words">
                {file.fileName}
              </p>
            )}
            {children}
          </div>
        ) : (
          <div className="relative aspect-square overflow-clip rounded-2xl bg-night">
            <Preview {...file} />
            <div className="absolute inset-x-0 bottom-0 bg-linear-to-t from-black/70 to-transparent p-3 pt-8">
              {children}
            </div>
          </div>
        )}
        <p className="px-1 pt-1.5 text-xs opacity-80">{note}</p>
      </div>
    </div>
  );
}

/**
 * Progress is clamped before it is rounded, so the bar and its label stay whole numbers from 0 to
 * 100.
 */
export const UploadingBubble = ({ upload }: { upload: PendingChatUpload }) => (
  <FileBubble file={upload} note="در حال ارسال...">
    <Progress percent={Math.round(Math.min(100, Math.max(0, upload.progress)))} />
  </FileBubble>
);

interface UnsentBubbleProps {
  file: UnsentFile;
  /** Something else is being sent. */
  isBusy: boolean;
  onDrop: () => void;
}

/**
 * The retry button is disabled while something else is being sent, because sendAgain would then
 * return without doing anything.
 */
export const UnsentBubble = ({ file, isBusy, onDrop }: UnsentBubbleProps) => (
  <FileBubble file={file} note="ارسال نشد؛ اتصال قطع شد.">
    <div className="flex gap-2">
      <Button3D text="حذف" color="red" height="36px" onClick={onDrop} />
      <Button3D
        text="ارسال دوباره"
        color="green"
        height="36px"
        className="flex-1"
        disabled={isBusy}
        onClick={file.sendAgain}
      />
    </div>
  </FileBubble>
);
