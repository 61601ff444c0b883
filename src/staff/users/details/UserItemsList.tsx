/*
 * Lists the items a user owns and lets staff remove them one at a time. A query loads the list; a
 * removal, once confirmed, deletes the item on the server, takes it out of the cached list and
 * then reloads in the background to match the server.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { deleteAdminUserItem, getAdminUserItems } from '#core/rest/staff/adminUsers.ts';
import { readSessionToken } from '#core/session/store.ts';
import { itemImages } from '#cosmetics/itemImages.ts';
import { getGameDefinition } from '#rules/catalogue.ts';
import { avatarFrameGameSlug } from '#rules/items.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserItem } from '#rules/records/staffPeople.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { ErrorNotice, ListNotice } from '../../lists/ListNotice.tsx';
import { QuietButton } from '../../lists/QuietButton.tsx';
import { StaffChip } from '../../lists/StaffChip.tsx';
import { ListRetryNotice } from './ListRetryNotice.tsx';

interface UserItemsListProps {
  userId: UserId;
}

/**
 * The avatar frame slug is tested before the catalogue and gets the profile label. A slug that the
 * catalogue does not know is shown as it is.
 */
const gameNameOf = (slug: string) =>
  slug === avatarFrameGameSlug ? 'پروفایل' : (getGameDefinition(slug)?.name ?? slug);

export function UserItemsList({ userId }: UserItemsListProps) {
  const cache = useQueryClient();
  // Contains the user id, so each user's items are cached apart. The removal below edits the cache
  // under this same key.
  const queryKey = ['admin-user-items', userId];
  const items = useQuery({
    queryKey,
    queryFn: ({ signal }) => getAdminUserItems(userId, readSessionToken(), signal),
    retry: false,
    gcTime: 0,
  });
  const removal = useMutation({
    mutationFn: (itemId: string) => deleteAdminUserItem(userId, itemId, readSessionToken()),
    onSuccess: async (_, itemId) => {
      // Has to come before the cache edit: a load begun before the removal could otherwise finish
      // later and bring the item back.
      await cache.cancelQueries({ queryKey });
      // Drops the row at once: removing b from a, b, c leaves a, c. If nothing is cached, `held`
      // is undefined and the cache stays untouched.
      cache.setQueryData<AdminUserItem[]>(queryKey, (held) => held?.filter(({ id }) => id !== itemId));
      // Not awaited, so the buttons are free again without waiting for the reload.
      void cache.invalidateQueries({ queryKey });
    },
  });

  // Only a missing list leads here. A failed background reload keeps the rows already loaded.
  if (!items.data) {
    return items.isFetching ? (
      <ListNotice text="در حال دریافت آیتم‌ها…" />
    ) : (
      <ListRetryNotice onRetry={() => void items.refetch()} />
    );
  }
  if (items.data.length === 0) return <ListNotice text="این کاربر آیتمی ندارد." />;
  return (
    <>
      {removal.isError && <ErrorNotice text="حذف آیتم انجام نشد. دوباره امتحان کنید." />}
      <ul className="divide-y divide-ink/10">
        {items.data.map((item) => (
          <li key={item.id} className="flex items-center gap-3 py-2">
            <ItemPicture itemId={item.id} />
            <span className="min-w-0 flex-1">
              <span className="block text-sm font-bold">{item.name}</span>
              {item.gameSlug && (
                <span className="block text-xs text-ink/70">{gameNameOf(item.gameSlug)}</span>
              )}
            </span>
            {item.selected && <StaffChip text="فعال" tone="green" />}
            <QuietButton
              aria-label={`حذف ${item.name}`}
              className="text-[#be123c]"
              disabled={removal.isPending}
              onClick={() => {
                // A refused confirmation sends nothing.
                if (confirm(`آیتم «${item.name}» از دارایی این کاربر حذف شود؟`)) removal.mutate(item.id);
              }}
            >
              {removal.isPending && removal.variables === item.id ? 'در حال حذف…' : 'حذف'}
            </QuietButton>
          </li>
        ))}
      </ul>
    </>
  );
}

/**
 * An item without an entry in `itemImages` gets no picture, and its row starts with the text.
 */
function ItemPicture({ itemId }: { itemId: string }) {
  const picture = itemImages[itemId];
  return (
    picture && (
      <AssetImage
        src={picture}
        alt=""
        className="size-12 shrink-0 rounded-lg bg-white/70 object-contain p-1"
      />
    )
  );
}
