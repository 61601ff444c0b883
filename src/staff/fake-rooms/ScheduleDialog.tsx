/*
 * The form for adding or editing one window. It holds no state of its own: each field shows the
 * draft from the shared state and sends back a change with just its own key, and the buttons call
 * that state's save, delete and close. Whether a window is being edited decides the title, the
 * save text and whether there is a delete button.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { maskTimeInput } from '#ui/fields/typedInput.ts';
import { CheckRow } from '../lists/CheckRow.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import type { FakeRoomSchedulesState } from './useFakeRoomSchedules.ts';

export function ScheduleDialog({ state }: { state: FakeRoomSchedulesState }) {
  const { change, draft, games, isEditing, running } = state;
  // Saving and deleting share one lock: while either runs, the fields and buttons are disabled and
  // the dialog cannot be dismissed, so the draft cannot be changed here under a running request.
  const isBusy = running !== null;
  // Called as a plain function, not used as a component. A component defined in here would be a
  // new type on each render, and its input would be mounted again and lose the focus while typing.
  // The typed text goes through the mask before it reaches the draft.
  const time = (field: 'startTime' | 'endTime', label: string) => (
    <TextField
      size="sm"
      dir="ltr"
      inputMode="numeric"
      autoComplete="off"
      placeholder="24:00"
      label={label}
      disabled={isBusy}
      value={draft[field]}
      onChange={(event) => change({ [field]: maskTimeInput(event.target.value) })}
    />
  );
  // Hands on what the field reports without parsing it here, so a half-typed or emptied number
  // goes to the draft as it is.
  const number = (field: 'maxRooms' | 'roomLifetimeMinutes', label: string) => (
    <NumberField
      min={1}
      label={label}
      disabled={isBusy}
      value={draft[field]}
      onChange={(text) => change({ [field]: text })}
    />
  );
  // The resting text of the save button; it gives way to the progress text only while saving, not
  // while deleting.
  const saveText = isEditing ? 'ذخیره تغییرات' : 'ثبت بازه';
  return (
    <AppDialog
      open={state.isOpen}
      onClose={state.close}
      dismissible={!isBusy}
      avatarType={1}
      title={isEditing ? 'ویرایش بازه زمانی' : 'افزودن بازه زمانی'}
    >
      <div className="flex flex-col gap-3">
        <div className="grid grid-cols-2 items-end gap-2">
          {time('startTime', 'از ساعت')}
          {time('endTime', 'تا ساعت')}
          {number('maxRooms', 'حداکثر اتاق')}
          {number('roomLifetimeMinutes', 'عمر اتاق')}
        </div>
        <SelectField
          size="sm"
          label="بازی"
          placeholder="انتخاب بازی"
          disabled={isBusy}
          options={[...games.values()].map(({ id, minPlayers, name }) => ({
            value: id,
            label: `${name} (min ${minPlayers})`,
          }))}
          value={draft.gameId}
          onChange={(event) => change({ gameId: event.target.value })}
        />
        <CheckRow
          label="فعال باشد"
          disabled={isBusy}
          checked={draft.enabled}
          onChange={(enabled) => change({ enabled })}
        />
        <div className="flex gap-2">
          <Button3D
            text={running === 'save' ? 'در حال ذخیره...' : saveText}
            color="green"
            height="40px"
            className="flex-2"
            disabled={isBusy}
            onClick={state.saveFakeRoomSchedule}
          />
          {isEditing && (
            <Button3D
              text={running === 'delete' ? 'در حال حذف...' : 'حذف'}
              color="red"
              height="40px"
              className="flex-1"
              disabled={isBusy}
              onClick={state.deleteFakeRoomSchedule}
            />
          )}
          <Button3D
            text="انصراف"
            color="black"
            height="40px"
            className="flex-1"
            disabled={isBusy}
            onClick={state.close}
          />
        </div>
      </div>
    </AppDialog>
  );
}
