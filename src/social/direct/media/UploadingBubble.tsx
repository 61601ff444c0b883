import type { PendingChatUpload } from '../conversation.ts';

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

const pictureLook = 'size-full scale-105 object-cover blur-[3px]';

/** Stands at the end of the conversation while a file is uploaded. */
export function UploadingBubble({ fileName, kind, previewUrl, progress }: PendingChatUpload) {
  const percent = Math.round(Math.min(100, Math.max(0, progress)));
  const isSound = kind === 'voice' || kind === 'music';
  return (
    <div dir="rtl" className="flex px-2 py-1">
      <div
        className={`rounded-3xl border-2 border-[#2a9cfa] bg-linear-135 from-[#227cf4] to-[#0652d3] p-2 text-white ${isSound ? 'w-[78%]' : 'w-56 max-w-[78%]'}`}
      >
        {isSound ? (
          <div className="p-1.5">
            {fileName && (
              <p dir="auto" className="mb-2 line-clamp-2 text-right text-sm font-bold break-words">
                {fileName}
              </p>
            )}
            <Progress percent={percent} />
          </div>
        ) : (
          <div className="relative aspect-square overflow-clip rounded-2xl bg-night">
            {kind === 'video' ? (
              <video src={previewUrl} muted playsInline className={pictureLook} />
            ) : (
              <img src={previewUrl} alt="در حال آپلود" className={pictureLook} />
            )}
            <div className="absolute inset-x-0 bottom-0 bg-linear-to-t from-black/70 to-transparent p-3 pt-8">
              <Progress percent={percent} />
            </div>
          </div>
        )}
        <p className="px-1 pt-1.5 text-xs opacity-80">در حال ارسال...</p>
      </div>
    </div>
  );
}
