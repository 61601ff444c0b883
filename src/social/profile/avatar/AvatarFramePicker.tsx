/*
 * Shows the avatar frames as a grid of tiles and saves the tapped one as the user's selection. The
 * tiles are built from the inventory passed in, the shop's list and the subscription flag, so a
 * frame can appear as wearable or locked. Tapping an unlocked tile posts the selection, patches
 * the cached inventory, refetches both lists and then closes the dialog. While the mutation is
 * pending, the tiles, the shop button and dismissal are all blocked.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { getShopGameItems, postShopGameItemsSelect } from '#core/rest/shop.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { AvatarFrameId } from '#people/avatar/avatarFrames.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { avatarFrameInventoryKey } from '#people/avatar/userAppearance.ts';
import { avatarFrameGameSlug } from '#rules/items.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ItemInventory } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFoot } from '#ui/dialogs/DialogFoot.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { FormMessage } from '#ui/text/FormMessage.tsx';
import { type FrameChoice, listFrameChoices } from './frameChoices.ts';

const slot = 'avatar_frame';
/**
 * Shared by the query and the invalidation after saving; if the two differed, the shop's list
 * would stay stale.
 */
const shopKey = ['game-items', 'shop'];

interface AvatarFramePickerProps {
  open: boolean;
  /** UUID of the signed-in user. */
  userId: UserId;
  activeFrameId: AvatarFrameId;
  hasSubscription: boolean;
  /** The avatar frames that the user owns. */
  inventory?: ItemInventory;
  onClose: () => void;
  onShopClick: () => void;
}

export function AvatarFramePicker({
  open,
  userId,
  activeFrameId,
  hasSubscription,
  inventory,
  onClose,
  onShopClick,
}: AvatarFramePickerProps) {
  const cache = useQueryClient();
  const avatarUrl = useStore(sessionStore, ({ user }) => user?.avatarUrl);
  // Fetched only while the dialog is open. Until data arrives, shop.data is undefined and the grid
  // shows just what the inventory and the subscription allow.
  const shop = useQuery({
    queryKey: shopKey,
    queryFn: () => getShopGameItems(readSessionToken()),
    enabled: open,
  });
  // The mutation stays pending until the promise of onSuccess settles, so the dialog remains
  // locked through the refetches and not only through the request.
  const selection = useMutation({
    mutationFn: (itemId: AvatarFrameId) =>
      postShopGameItemsSelect(readSessionToken(), { gameSlug: avatarFrameGameSlug, slot, itemId }),
    onSuccess: async ({ itemId }) => {
      // Must be the key under which the inventory is cached for this user, or the patch below
      // would go unseen.
      const queryKey = avatarFrameInventoryKey(userId);
      // An inventory request already under way could still carry the old selection and overwrite
      // the patch, so it is cancelled first.
      await cache.cancelQueries({ queryKey });
      // Shows the new selection without waiting for the refetch. The flags on the items and the
      // entry in selections change together, and selections of other slots are kept. With no
      // cached inventory the updater returns undefined, which leaves the cache as it is.
      cache.setQueryData<ItemInventory>(
        queryKey,
        (held) =>
          held && {
            items: held.items.map((item) => ({ ...item, selected: item.id === itemId })),
            selections: { ...held.selections, [slot]: itemId },
          },
      );
      // Replaces the patched data with the server's own; both refetches run side by side, and the
      // dialog closes after they finish.
      await Promise.all([
        cache.invalidateQueries({ queryKey }),
        cache.invalidateQueries({ queryKey: shopKey }),
      ]);
      onClose();
    },
  });

  const close = () => {
    // Clears a failed attempt, so its error message is not still there when the dialog opens
    // again.
    selection.reset();
    onClose();
  };
  const statusOf = ({ id, lock }: FrameChoice) => {
    // selection.variables is the id passed to mutate, so just the tapped tile reads as saving
    // while the others keep their texts.
    if (selection.isPending && selection.variables === id) return 'در حال ذخیره…';
    // Active wins over locked: a worn frame whose lock is set still reads as active, although its
    // button is disabled.
    return id === activeFrameId ? 'فعال' : (lock ?? 'انتخاب');
  };
  const choose = (id: AvatarFrameId) => {
    playClickSound();
    // Compares with the stored selection, not with activeFrameId. Choosing what is already stored
    // needs no request and just closes; with no inventory loaded nothing matches, so the choice is
    // sent.
    if (inventory?.selections[slot] === id) close();
    else selection.mutate(id);
  };

  return (
    <AppDialog
      open={open}
      onClose={close}
      dismissible={!selection.isPending}
      avatarType={8}
      title="انتخاب فریم آواتار"
    >
      <ul className="grid grid-cols-3 gap-2.5">
        {listFrameChoices(inventory, shop.data, hasSubscription).map((choice) => {
          const { id, lock, name } = choice;
          const isActive = id === activeFrameId;
          return (
            <li key={id} className="min-w-0">
              <button
                type="button"
                aria-pressed={isActive}
                disabled={lock !== undefined || selection.isPending}
                className={joinClasses(
                  'press flex h-full w-full flex-col items-center gap-1 rounded-2xl bg-white/70 px-1.5 pt-2.5 pb-2',
                  isActive && 'ring-4 ring-[#2b86e8]',
                )}
                onPointerDown={sinkWhilePressed}
                onClick={() => choose(id)}
              >
                <span className="relative">
                  <UserAvatar avatarUrl={avatarUrl} alt="" size="lg" frameId={id} interactive={false} />
                  {lock && (
                    <SpriteIcon name="lock" size={26} className="absolute! -right-1.5 -bottom-1 z-20" />
                  )}
                </span>
                <span className="line-clamp-2 flex-1 text-xs leading-5 font-extrabold">{name}</span>
                <span
                  className={joinClasses(
                    'rounded-full px-2 text-[11px] leading-5 font-bold',
                    isActive
                      ? 'bg-[#2b86e8] text-white'
                      : lock
                        ? 'bg-ink/10 text-ink/70'
                        : 'bg-gold/35 text-ink',
                  )}
                >
                  {statusOf(choice)}
                </span>
              </button>
            </li>
          );
        })}
      </ul>
      <FormMessage
        kind="error"
        className="mt-3"
        text={
          selection.error && (translateServerMessage(selection.error.message) || 'ذخیرهٔ فریم ناموفق بود.')
        }
      />
      <DialogFoot>
        <Button3D
          text="رفتن به فروشگاه"
          color="blue"
          height="42px"
          disabled={selection.isPending}
          onClick={onShopClick}
        />
      </DialogFoot>
    </AppDialog>
  );
}
