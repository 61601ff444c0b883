/*
 * The lobby's settings dialog. Everybody gets the voice volume; below it the owner gets the
 * editable form and other members a read-only summary. Ownership is compared on each render, so
 * the lower part changes when the room gets another owner while the dialog is open.
 */
import type { RoomRecord } from '#rules/records/room.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { VoiceVolumeSlider } from '#ui/settings/VoiceVolumeSlider.tsx';
import { updateRoomSettings } from '../lobbyCommands.ts';
import type { LobbyPage } from '../lobbyPage.ts';
import { RoomSettingsForm } from './RoomSettingsForm.tsx';
import { describeRoomSettings } from './roomSettings.ts';

interface RoomSettingsDialogProps {
  open: boolean;
  onClose: () => void;
  page: LobbyPage;
  room: RoomRecord;
}

export function RoomSettingsDialog({ open, onClose, page, room }: RoomSettingsDialogProps) {
  return (
    <AppDialog open={open} onClose={onClose} title="تنظیمات اتاق">
      <VoiceVolumeSlider id="lobby-voice-volume" />
      <hr className="my-4 border-t-2 border-ink/10" />
      {room.ownerId === page.userId ? (
        <RoomSettingsForm
          room={room}
          onSubmit={(change) => {
            // The dialog closes only if the command reports success. Otherwise the form stays
            // mounted and keeps what the owner has typed.
            if (updateRoomSettings(page, change)) onClose();
          }}
        />
      ) : (
        <RoomSettingsSummary room={room} />
      )}
    </AppDialog>
  );
}

/**
 * Keeps no state, so it follows the room while open. Names can be in either writing direction; bdi
 * stops them from reordering the Persian text around them.
 */
function RoomSettingsSummary({ room }: { room: RoomRecord }) {
  const { game, isLocked, name, settings } = room;
  return (
    <section className="leading-8 font-bold">
      <h3 className="font-display text-xl">تنظیمات</h3>
      <p>
        نام اتاق: <bdi>{name}</bdi>
      </p>
      <p>وضعیت دسترسی: {isLocked ? 'خصوصی' : 'عمومی'}</p>
      <p>
        <bdi>{describeRoomSettings(game.slug, settings)}</bdi>
      </p>
    </section>
  );
}
