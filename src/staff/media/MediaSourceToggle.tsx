/*
 * Offers the two file stores as a pair of buttons. The choice is held by the owner: a tap only
 * calls onChange, and the marked button follows the source passed back in.
 */
import { TabButton } from '../panel/PanelFrame.tsx';
import type { MediaSource } from './mediaFolder.ts';

interface MediaSourceToggleProps {
  source: MediaSource;
  onChange: (source: MediaSource) => void;
}

export function MediaSourceToggle({ source, onChange }: MediaSourceToggleProps) {
  return (
    <div className="flex shrink-0 gap-1 self-start rounded-2xl bg-white p-1">
      <TabButton label="FTP Host" isCurrent={source === 'ftp'} onClick={() => onChange('ftp')} />
      <TabButton label="Server File" isCurrent={source === 'server'} onClick={() => onChange('server')} />
    </div>
  );
}
