import type { UserRecord } from '#rules/records/user.ts';

export interface ProfileForm {
  fullName: string;
  birthDateShamsi: string;
  gender: 'male' | 'female';
  province: string;
  city: string;
  bio: string;
}

/**
 * What the form shows: the user's data, under what was typed since the form was opened. The user's record is replaced
 * regularly, and typed texts must survive that.
 */
export function fillProfileForm(user: UserRecord | null, typed: Partial<ProfileForm>): ProfileForm {
  return {
    fullName: user?.fullName ?? '',
    birthDateShamsi: user?.birthDateShamsi ?? '',
    gender: user?.gender ?? 'male',
    province: user?.province ?? '',
    city: user?.city ?? '',
    bio: user?.bio ?? '',
    ...typed,
  };
}
