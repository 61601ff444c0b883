import { supportUserId } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { createUser } from '../players/account.ts';
import type { User } from '../store/accounts.ts';

export const welcomeMessage =
  'سلام! به نوارو خوش آمدی 🎉 اگر سؤالی داشتی یا مشکلی پیش آمد، همین‌جا برایمان بنویس.';

/** The account that players write to for help and that staff answer from. Created at the first start. */
export function supportAccount({ now, store }: Pick<ServerContext, 'now' | 'store'>): Readonly<User> {
  return (
    store.users.first('handle', supportUserId) ??
    createUser(store, now(), {
      userId: supportUserId,
      fullName: 'پشتیبانی نوارو',
      role: 'admin',
      hasCompletedAppTutorial: true,
    })
  );
}
