import { useState } from 'react';
import { MediaFolder } from './MediaFolder.tsx';
import { MediaSourceToggle } from './MediaSourceToggle.tsx';
import type { MediaSource } from './mediaFolder.ts';

/** Looks through the two file stores and deletes files from them. */
export function MediaBrowser({ token }: { token: string }) {
  const [source, setSource] = useState<MediaSource>('ftp');
  return (
    <>
      <MediaSourceToggle source={source} onChange={setSource} />
      {/* Mounted anew for each store, so that no path of one ever reaches the other. */}
      <MediaFolder key={`${source} ${token}`} source={source} token={token} />
    </>
  );
}
