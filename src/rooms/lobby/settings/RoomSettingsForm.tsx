/*
 * The owner's form for the room's name, privacy and game settings. Its state holds only the edited
 * fields, which each render lays over a draft read from the room. The fields report patches, and
 * saving checks the draft, builds the complete settings and hands them to the parent. Privacy
 * needs a subscription; without one the box opens the offer.
 */
import { useState } from 'react';
import { useHasActiveSubscription } from '#people/subscription.ts';
import type { RoomRecord, RoomSettings } from '#rules/records/room.ts';
import { SubscriptionOffer } from '#shop/subscription/SubscriptionOffer.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { DialogFoot } from '#ui/dialogs/DialogFoot.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { GameSettingsFields } from './GameSettingsFields.tsx';
import { PrivateRoomBox } from './PrivateRoomBox.tsx';
import { gameSettingsOf, readDraft, refuseSetting, type SettingsDraft, settingsOf } from './roomSettings.ts';

interface RoomSettingsFormProps {
  room: RoomRecord;
  onSubmit: (change: { settings: RoomSettings; name: string }) => void;
}

export function RoomSettingsForm({ room, onSubmit }: RoomSettingsFormProps) {
  const isSubscribed = useHasActiveSubscription();
  const [isOfferOpen, setIsOfferOpen] = useState(false);
  /** What the owner has changed; the other fields follow the room. */
  const [changed, setChanged] = useState<Partial<SettingsDraft>>({});
  // The merge is shallow. Editing one game setting stores the whole values object, so from then on
  // all game settings stop following the room, while an untouched name still does.
  const draft = { ...readDraft(room), ...changed };
  const change = (patch: Partial<SettingsDraft>) => setChanged({ ...changed, ...patch });
  // Without a subscription this is false whatever the draft says, so a save then sends a public
  // room.
  const privateRoom = isSubscribed && draft.privateRoom;

  const save = () => {
    // A name of spaces only becomes empty, and the check below then keeps it from being sent.
    const name = draft.name.trim();
    const isRefused = gameSettingsOf(room.game.slug).some((setting) =>
      refuseSetting(setting, draft.values[setting.key]),
    );
    if (name && !isRefused) onSubmit({ name, settings: settingsOf({ ...draft, privateRoom }) });
  };
  // The offer stands beside the form because React events bubble through the component tree: a
  // submit inside it would otherwise save the room too.
  return (
    <>
      <form
        className="flex flex-col gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          save();
        }}
      >
        <p className="text-sm font-bold text-ink/70">فقط صاحب اتاق می‌تواند تنظیمات را بروزرسانی کند</p>
        <TextField
          label="نام اتاق"
          maxLength={128}
          placeholder="نام اتاق را وارد کنید"
          value={draft.name}
          onChange={(event) => change({ name: event.target.value })}
        />
        <PrivateRoomBox
          checked={privateRoom}
          isLocked={!isSubscribed}
          onChange={(checked) => change({ privateRoom: checked })}
          onUnlock={() => setIsOfferOpen(true)}
        />
        <GameSettingsFields
          gameSlug={room.game.slug}
          values={draft.values}
          onChange={(values) => change({ values })}
        />
        <DialogFoot>
          <Button3D text="ذخیره" color="green" width="100%" onClick={save} />
        </DialogFoot>
      </form>
      <SubscriptionOffer open={isOfferOpen} onClose={() => setIsOfferOpen(false)} layer="upperDialog" />
    </>
  );
}
