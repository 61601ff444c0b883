export type UploadKind = 'image' | 'video' | 'audio';

export interface FileType {
  extension: string;
  mime: string;
  /** Upload kinds that this type is allowed for: a video container can hold sound alone. */
  kinds: readonly UploadKind[];
}

const type = (extension: string, mime: string, ...kinds: UploadKind[]): FileType => ({
  extension,
  mime,
  kinds,
});

/** Matched against the first bytes of the file, read as Latin-1. */
const signatures: [RegExp, FileType][] = [
  [/^\xff\xd8\xff/, type('jpg', 'image/jpeg', 'image')],
  [/^\x89PNG\r\n/, type('png', 'image/png', 'image')],
  [/^GIF8[79]a/, type('gif', 'image/gif', 'image')],
  [/^RIFF[\s\S]{4}WEBP/, type('webp', 'image/webp', 'image')],
  [/^BM[\s\S]{4}\0{4}/, type('bmp', 'image/bmp', 'image')],
  [/^[\s\S]{4}ftyp(heic|heix|mif1|msf1)/, type('heic', 'image/heic', 'image')],
  [/^[\s\S]{4}ftypavi[fs]/, type('avif', 'image/avif', 'image')],
  [/^[\s\S]{4}ftypM4[AB]/, type('m4a', 'audio/mp4', 'audio')],
  [/^[\s\S]{4}ftypqt/, type('mov', 'video/quicktime', 'video', 'audio')],
  [/^[\s\S]{4}ftyp3g/, type('3gp', 'video/3gpp', 'video', 'audio')],
  [/^[\s\S]{4}ftyp/, type('mp4', 'video/mp4', 'video', 'audio')],
  [/^[\s\S]E\xdf\xa3[\s\S]{0,60}matroska/, type('mkv', 'video/x-matroska', 'video', 'audio')],
  [/^[\s\S]E\xdf\xa3/, type('webm', 'video/webm', 'video', 'audio')],
  [/^OggS/, type('ogg', 'audio/ogg', 'audio')],
  [/^RIFF[\s\S]{4}WAVE/, type('wav', 'audio/wav', 'audio')],
  [/^fLaC/, type('flac', 'audio/flac', 'audio')],
  [/^ID3/, type('mp3', 'audio/mpeg', 'audio')],
  [/^\xff[\xf0\xf1\xf8\xf9]/, type('aac', 'audio/aac', 'audio')],
  [/^\xff[\xe2-\xef\xf2-\xf7\xfa-\xff]/, type('mp3', 'audio/mpeg', 'audio')],
];

/** Number of leading bytes that `findFileType` needs. */
export const signatureBytes = 80;

/** Detects the type by the content; the sender's file name and type are ignored. */
export function findFileType(bytes: Buffer): FileType | undefined {
  const head = bytes.toString('latin1', 0, signatureBytes);
  return signatures.find(([signature]) => signature.test(head))?.[1];
}

/** Drawings and pages are text that can contain scripts. */
export const canHoldScripts = (bytes: Buffer) =>
  /^(\xef\xbb\xbf)?\s*<(\?xml|!doctype|!--|svg|html|script)/i.test(
    bytes.toString('latin1', 0, signatureBytes),
  );
