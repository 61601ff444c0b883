import { useEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { uploadHosts } from '#core/addresses.ts';
import { needsAppTutorial } from '#core/appTutorial/deviceMark.ts';
import { getAppSource } from '#core/paymentChannel.ts';
import { getSettings, patchUsersMeChangelogVersion } from '#core/rest/users.ts';
import { sessionStore } from '#core/session/store.ts';
import { storePageUrl } from '#core/wrapper/openPages.ts';
import { isCurrentAppVersion } from '#media/platform.ts';
import type { ServerSettings } from '#rules/records/account.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { filterChangelogForStore } from './changelogLines.ts';

/** What is new in this version; shown once to each player. */
export function ChangelogDialog() {
  const user = useStore(sessionStore, (session) => session.user);
  const [settings, setSettings] = useState<ServerSettings | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  /** True while the server is being told: a user refresh during that time must not open the dialog again. */
  const isClosing = useRef(false);

  useEffect(() => {
    let isCurrent = true;
    getSettings()
      .then((answer) => {
        if (!isCurrent) return;
        setSettings(answer);
        const isNews = user && user.lastChangelogVersion !== answer.version && answer.changelog.length > 0;
        if (isNews && !needsAppTutorial(user) && isCurrentAppVersion(answer.version) && !isClosing.current)
          setIsOpen(true);
      })
      .catch((error) => console.warn('Failed to fetch app settings:', error));
    return () => {
      isCurrent = false;
    };
  }, [user]);

  const lines = useMemo(() => {
    const hostNames = [new URL(storePageUrl('web')).hostname, ...uploadHosts];
    return filterChangelogForStore(settings?.changelog ?? [], getAppSource(), hostNames);
  }, [settings]);

  async function close() {
    setIsOpen(false);
    const { token, updateUser } = sessionStore.getState();
    if (!token || !settings) return;
    isClosing.current = true;
    try {
      updateUser(await patchUsersMeChangelogVersion(token, { version: settings.version }));
    } catch (error) {
      // The next change of the user's record opens the dialog again.
      console.warn('Failed to update changelog version:', error);
    } finally {
      isClosing.current = false;
    }
  }

  if (!settings || !isCurrentAppVersion(settings.version)) return null;
  return (
    <AppDialog open={isOpen} onClose={close} avatarType={4} title="آخرین تغییرات">
      <h3 className="font-display text-xl">آخرین تغییرات (نسخه {settings.version})</h3>
      <ul className="mt-2 flex max-h-[calc(60*var(--dvh))] list-disc flex-col gap-1.5 overflow-y-auto ps-5 leading-7 font-medium">
        {lines.map((line) => (
          <li key={line}>{line}</li>
        ))}
      </ul>
    </AppDialog>
  );
}
