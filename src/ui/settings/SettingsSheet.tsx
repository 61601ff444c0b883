/*
 * Shows the settings dialog with its three tabs and holds a draft of the sound and music volumes.
 * Sliders change the draft through onChange and the store through commitVolumes; the save button
 * commits what is left and closes. A change in the store flows back and replaces the draft. The
 * graphics and general tabs work without this draft.
 */
import { useId, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { settingsStore } from '#core/settings/store.ts';
import { Button3D } from '../buttons/Button3D.tsx';
import { AppDialog } from '../dialogs/AppDialog.tsx';
import { DialogFoot } from '../dialogs/DialogFoot.tsx';
import { GeneralSettings } from './GeneralSettings.tsx';
import { GraphicsQualityPicker } from './GraphicsQualityPicker.tsx';
import { SettingsTabList } from './SettingsTabList.tsx';
import { SettingsTabPanel } from './SettingsTabPanel.tsx';
import { type PendingVolumes, SoundSettings } from './SoundSettings.tsx';
import type { SettingsTabId } from './settingsTabs.ts';

interface SettingsSheetProps {
  open: boolean;
  onClose: () => void;
}

/**
 * Compares with undefined rather than testing for truth, because 0 is a valid volume. Equal values
 * are skipped, so saving an untouched sheet writes nothing.
 */
function commitVolumes({ sound, music }: Partial<PendingVolumes>) {
  const settings = settingsStore.getState();
  if (sound !== undefined && sound !== settings.soundVolume) settings.setSoundVolume(sound);
  if (music !== undefined && music !== settings.musicVolume) settings.setMusicVolume(music);
}

export function SettingsSheet({ open, onClose }: SettingsSheetProps) {
  const id = useId();
  const [activeTab, setActiveTab] = useState<SettingsTabId>('sound');
  // `open` is part of the object so that opening or closing gives a new reference even with equal
  // volumes. useShallow keeps the old reference otherwise; without it, the comparison below would
  // differ on every render and never settle.
  const stored = useStore(
    settingsStore,
    useShallow((state) => ({ sound: state.soundVolume, music: state.musicVolume, open })),
  );
  const [pending, setPending] = useState<PendingVolumes>(stored);
  /**
   * The stored values on which the pending ones are based; both are reset when the sheet opens or the store changes.
   */
  const [takenFrom, setTakenFrom] = useState(stored);
  // Setting state while rendering makes React render again at once, before the children show the
  // old draft. takenFrom has to be updated too, or the condition would stay true. For example,
  // with 40 stored and 60 pending, reopening the sheet shows 40 again.
  if (takenFrom !== stored) {
    setTakenFrom(stored);
    setPending(stored);
  }

  return (
    <AppDialog open={open} onClose={onClose} title="بخش تنظیمات">
      <SettingsTabList id={id} activeTab={activeTab} onSelect={setActiveTab} />
      <div className="min-h-66">
        <SettingsTabPanel id={id} tab="sound" activeTab={activeTab}>
          <SoundSettings
            pending={pending}
            onChange={(changed) => setPending((current) => ({ ...current, ...changed }))}
            onCommit={commitVolumes}
          />
        </SettingsTabPanel>
        <SettingsTabPanel id={id} tab="graphics" activeTab={activeTab}>
          <GraphicsQualityPicker />
        </SettingsTabPanel>
        <SettingsTabPanel id={id} tab="general" activeTab={activeTab}>
          <GeneralSettings />
        </SettingsTabPanel>
      </div>
      <DialogFoot>
        <Button3D
          color="green"
          text="ذخیره"
          width="100%"
          onClick={() => {
            commitVolumes(pending);
            onClose();
          }}
        />
      </DialogFoot>
    </AppDialog>
  );
}
