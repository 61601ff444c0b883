const mebibyte = 1024 * 1024;

export const chatVideoMaxBytes = 20 * mebibyte;
/** Before the picture is made smaller. */
export const chatImageMaxBytes = 40 * mebibyte;
export const chatMusicMaxBytes = 10 * mebibyte;

export const acceptedFiles = 'image/*,video/*,audio/*,.mp3,.m4a,.aac,.wav,.ogg,.flac,.opus';

type FileKind = 'video' | 'image' | 'music';

/** In the order in which limits are checked. */
const kinds: { kind: FileKind; type: string; name: RegExp; maxBytes: number; tooLarge: string }[] = [
  {
    kind: 'video',
    type: 'video/',
    name: /\.(mp4|webm|mov|m4v|3gp|mkv)$/i,
    maxBytes: chatVideoMaxBytes,
    tooLarge: 'حجم ویدیو نباید بیشتر از ۲۰ مگابایت باشد.',
  },
  {
    kind: 'image',
    type: 'image/',
    name: /\.(jpe?g|png|gif|webp|hei[cf]|bmp)$/i,
    maxBytes: chatImageMaxBytes,
    tooLarge: 'حجم عکس برای آپلود خیلی زیاد است.',
  },
  {
    kind: 'music',
    type: 'audio/',
    name: /\.(mp3|m4a|aac|wav|ogg|flac|opus)$/i,
    maxBytes: chatMusicMaxBytes,
    tooLarge: 'حجم موزیک نباید بیشتر از ۱۰ مگابایت باشد.',
  },
];

/** How the file is sent, or why it cannot be. A file whose type and name disagree must keep the limits of both. */
export function classifyFile(
  file: Pick<File, 'name' | 'size' | 'type'>,
): { kind: FileKind } | { refusal: string } {
  const matching = kinds.filter(({ name, type }) => file.type.startsWith(type) || name.test(file.name));
  const exceeded = matching.find(({ maxBytes }) => file.size > maxBytes);
  if (exceeded) return { refusal: exceeded.tooLarge };
  const kind = (['video', 'music', 'image'] as const).find((wanted) =>
    matching.some((match) => match.kind === wanted),
  );
  return kind ? { kind } : { refusal: 'فقط عکس، ویدیو یا موزیک قابل ارسال است.' };
}
