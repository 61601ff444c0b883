/** Whole seconds; 1 for a file whose length the browser cannot tell. */
export function readAudioDuration(file: Blob): Promise<number> {
  const url = URL.createObjectURL(file);
  const audio = new Audio();
  audio.preload = 'metadata';
  return new Promise<number>((resolve) => {
    audio.onloadedmetadata = () =>
      resolve(Number.isFinite(audio.duration) ? Math.max(1, Math.round(audio.duration)) : 1);
    audio.onerror = () => resolve(1);
    audio.src = url;
  }).finally(() => URL.revokeObjectURL(url));
}
