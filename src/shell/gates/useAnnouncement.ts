import { useState } from 'react';

const storageKey = 'nuvaro:lastAnnouncementMessage';

function readLastAnnouncementMessage(): string | null {
  try {
    return localStorage.getItem(storageKey);
  } catch {
    return null;
  }
}

function writeLastAnnouncementMessage(text: string) {
  try {
    localStorage.setItem(storageKey, text);
  } catch {
    // Without storage the same text is shown again after a reload.
  }
}

/** Shows an announcement once per device, until its text changes. */
export function useAnnouncement(announcement: string) {
  const [lastClosed, setLastClosed] = useState(readLastAnnouncementMessage);
  const close = () => {
    writeLastAnnouncementMessage(announcement);
    setLastClosed(announcement);
  };
  return { isNews: announcement !== '' && announcement !== lastClosed, close };
}
