/*
 * Converts between a user record and the text held by the edit form. A record becomes a draft, the
 * draft's numbers are checked, and then it is compared with the unedited draft to build the patch.
 * The check has to come before the patch, because text that is no number would otherwise be
 * written as NaN.
 */
import type { AdminUserPatch, AdminUserRecord } from '#rules/records/staffPeople.ts';

/**
 * Shared by the draft type and the patch loop. A field added here also needs a row in
 * `numberRules`, or it goes unchecked.
 */
const numberFields = ['xp', 'gem', 'castleLevel', 'xpMinerLevel', 'gemMinerLevel'] as const;
type NumberField = (typeof numberFields)[number];

/** The form's fields as typed. */
export interface UserEditDraft extends Record<NumberField, string> {
  fullName: string;
  phone: string;
  birthDateShamsi: string;
  gender: 'male' | 'female' | '';
  province: string;
  city: string;
  bio: string;
  /**
   * Has no 'admin': an administrator's draft says 'normal', and `userEditPatch` leaves the role
   * out for him.
   */
  role: 'observer' | 'normal';
  superVip: boolean;
  showStaffBadge: boolean;
}

export const userEditDraftOf = (user: AdminUserRecord): UserEditDraft => ({
  fullName: user.fullName ?? '',
  phone: user.phone ?? '',
  birthDateShamsi: user.birthDateShamsi ?? '',
  gender: user.gender ?? '',
  province: user.province ?? '',
  city: user.city ?? '',
  bio: user.bio ?? '',
  role: user.role === 'observer' ? 'observer' : 'normal',
  superVip: user.superVip,
  showStaffBadge: user.showStaffBadge !== false,
  xp: String(user.xp),
  gem: String(user.gem),
  castleLevel: String(user.castleLevel),
  xpMinerLevel: String(user.xpMinerLevel),
  gemMinerLevel: String(user.gemMinerLevel),
});

/**
 * Order matters, as the first broken rule supplies the message. The castle level starts at 1, the
 * others at 0.
 */
const numberRules: [NumberField, least: number, refusal: string][] = [
  ['xp', 0, 'XP باید عدد صحیح غیرمنفی باشد'],
  ['gem', 0, 'Gem باید عدد صحیح غیرمنفی باشد'],
  ['castleLevel', 1, 'سطح قلعه باید عدد صحیح بزرگ‌تر از صفر باشد'],
  ['xpMinerLevel', 0, 'سطح ماینر XP نامعتبر است'],
  ['gemMinerLevel', 0, 'سطح ماینر Gem نامعتبر است'],
];

/** What is wrong with the first invalid number; null when all are valid. */
export function findInvalidNumber(draft: UserEditDraft): string | null {
  const broken = numberRules.find(([field, least]) => {
    // Empty text becomes 0, so it passes for XP but fails for the castle level. '1.5' and 'abc'
    // both fail the integer test.
    const value = Number(draft[field]);
    return !Number.isInteger(value) || value < least;
  });
  return broken?.[2] ?? null;
}

/**
 * Blank text clears the field: '  ' is sent as null.
 */
const textOrNull = (text: string) => text.trim() || null;

/** `present` is the draft without any changes, `role` the user's current one. */
export function userEditPatch(
  draft: UserEditDraft,
  present: UserEditDraft,
  role: AdminUserRecord['role'],
): AdminUserPatch {
  const patch: AdminUserPatch = {
    fullName: textOrNull(draft.fullName),
    phone: textOrNull(draft.phone),
    birthDateShamsi: textOrNull(draft.birthDateShamsi),
    gender: draft.gender || null,
    province: textOrNull(draft.province),
    city: textOrNull(draft.city),
    bio: textOrNull(draft.bio),
  };
  // Without this test, saving an administrator would send the 'normal' from his draft and demote
  // him.
  if (role !== 'admin') patch.role = draft.role;
  for (const field of numberFields) {
    // The player may have won or spent some since: only a number that was changed here is written.
    if (draft[field] !== present[field]) patch[field] = Number(draft[field]);
  }
  patch.showStaffBadge = draft.showStaffBadge;
  return patch;
}
