import { useState } from 'react';
import { Subtabs } from '../lists/Subtabs.tsx';
import { MediaFolder } from './MediaFolder.tsx';
import type { MediaSource } from './mediaFolder.ts';

const sources = [
  { key: 'ftp', label: 'FTP Host' },
  { key: 'server', label: 'Server File' },
] as const;

/** Looks through the two file stores and deletes files from them. */
export function MediaBrowser() {
  const [source, setSource] = useState<MediaSource>('ftp');
  return (
    <>
      <Subtabs tabs={sources} current={source} onChange={setSource} />
      {/* Mounted anew for each store, so that no path of one ever reaches the other. */}
      <MediaFolder key={source} source={source} />
    </>
  );
}
