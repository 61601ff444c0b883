/*
 * Loads the name that a staff member answers under and lets them change it. The saved name lives
 * in the query cache and the unsaved text in local state, with the local text taking precedence in
 * the field. A successful save writes the answer to the cache and then drops the local text, so
 * the field passes to the stored name.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useStore } from 'zustand';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getChatSupportAgentName, patchChatSupportAgentName } from '#core/rest/chat.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

/** The name under which players see this staff member's answers. */
export function AgentNameEditor() {
  const cache = useQueryClient();
  const ownId = useStore(sessionStore, ({ user }) => user?.id);
  // Keyed by the signed-in user, so a change of account does not show the former name. Without a
  // user the query stays off.
  const key = ['support-agent-name', ownId];
  // Null means untouched, while an empty text is a real entry that asks for the account name
  // again. That is why the field uses `??` and the button compares with null.
  const [typed, setTyped] = useState<string | null>(null);
  const loaded = useQuery({
    queryKey: key,
    queryFn: () => getChatSupportAgentName(readSessionToken()),
    enabled: ownId !== undefined,
  });
  const saving = useMutation({
    mutationFn: (name: string) => patchChatSupportAgentName(readSessionToken(), name),
    onSuccess: async (answer) => {
      // A load still under way could otherwise finish later and put the old name back over the new
      // one.
      await cache.cancelQueries({ queryKey: key });
      cache.setQueryData(key, answer);
      setTyped(null);
      showToast('نام نمایشی ذخیره شد.', 'success');
    },
    onError: (error) => showFailure(error, 'ذخیرهٔ نام نمایشی ناموفق بود.'),
  });
  // Locked until a name has been loaded, so nobody can overwrite one they have not seen.
  const isLocked = !loaded.data || saving.isPending;

  return (
    <div className="mt-4 flex flex-col gap-2 border-t-2 border-ink/10 pt-4">
      <TextField
        size="sm"
        dir="auto"
        label="نام نمایشی ساپورتر"
        maxLength={128}
        placeholder={loaded.isFetching ? 'در حال بارگذاری…' : 'نام حساب کاربری'}
        value={typed ?? loaded.data?.name ?? ''}
        disabled={isLocked}
        onChange={(event) => setTyped(event.target.value)}
      />
      {loaded.isError && !loaded.data ? (
        <button
          type="button"
          className="min-h-10 text-start text-sm font-bold text-[#a3152f] underline"
          onClick={() => loaded.refetch()}
        >
          بارگذاری نام ناموفق بود. تلاش دوباره
        </button>
      ) : (
        <p className="text-xs font-bold text-ink/70">برای برگشت به نام حساب، فیلد را خالی و ذخیره کنید.</p>
      )}
      <Button3D
        text={saving.isPending ? 'در حال ذخیره…' : 'ذخیرهٔ نام'}
        color="blue"
        height="40px"
        disabled={isLocked || typed === null}
        onClick={() => typed !== null && saving.mutate(typed)}
      />
    </div>
  );
}
