import { getMediaBase } from './mediaBase.ts';
import { mediaFiles } from './mediaFiles.generated.ts';

export type MediaSource = keyof typeof mediaFiles;

export const isMediaSource = (source: string): source is MediaSource => Object.hasOwn(mediaFiles, source);

/** Asset key of an interface picture or sound, which is also its URL. */
export const mediaUrl = (source: MediaSource) => `${getMediaBase()}/${mediaFiles[source]}`;
