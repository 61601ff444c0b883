/**
 * Finds a sound's type from the extension in its URL and packs its bytes into a data URL.
 */
const mimeTypes: Record<string, string> = {
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  mp3: 'audio/mpeg',
};

/**
 * The extension must end the URL or precede `?` or `#`: `a.MP3?v=1` gives `mp3`.
 */
const soundExtension = (url: string) => url.match(/\.(wav|mp3|ogg|m4a|aac)(?=$|[?#])/i)?.[1]?.toLowerCase();

export const isSoundAssetUrl = (url: string) => soundExtension(url) !== undefined;

export const isWavUrl = (url: string) => soundExtension(url) === 'wav';

/** More arguments would exceed the call stack. */
const sliceLength = 32768;

export function bytesToDataUrl(bytes: Uint8Array, mime: string): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += sliceLength) {
    // Each byte becomes one character up to 255, the highest that `btoa` accepts.
    text += String.fromCharCode(...bytes.subarray(start, start + sliceLength));
  }
  return `data:${mime};base64,${btoa(text)}`;
}

export const soundDataUrl = (url: string, bytes: Uint8Array) =>
  bytesToDataUrl(bytes, mimeTypes[soundExtension(url) ?? ''] ?? 'audio/mpeg');
