/*
 * Applies a patch from staff to an account. The schemas fix the shape, applyProfileFields works
 * out the changed user, and saveAccount stores it together with the ownership of its pictures.
 * editUser checks the rights first and adjusts the sessions last, if the role has changed. In a
 * patch, a field left out stays as it is, while null or blank text clears it where clearing is
 * possible.
 */
import { z } from 'zod';
import type { ServerContext } from '../context.ts';
import { uploadPathOf } from '../files/origin.ts';
import { readPhone } from '../players/phone.ts';
import { applyProfile, fullNameShape, profilePatch, readAvatars } from '../players/profile.ts';
import { Refusal } from '../refusal.ts';
import { findCity, findProvince } from '../seed/places.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { refuseUnlessAbove } from './rights.ts';

const longestNumber = 2 ** 31 - 1;
/**
 * Null is refused here, as are -1 and 1.5: a number can be left out or replaced, but not cleared.
 */
const count = z.int().min(0).max(longestNumber).optional();

/** What staff can change about a player and about a bot alike. Null clears a field. */
export const profileFields = profilePatch.extend({
  fullName: fullNameShape.nullish(),
  xp: count,
  castleLevel: z.int().min(1).max(longestNumber).optional(),
  xpMinerLevel: count,
  gemMinerLevel: count,
});

/**
 * The role can't be set to admin by a patch, since the enum doesn't list it.
 */
export const userPatch = profileFields.extend({
  phone: z.string('Phone number is invalid').nullish(),
  role: z.enum(['normal', 'observer']).optional(),
  gem: count,
  showStaffBadge: z.boolean().optional(),
});
type ProfileFields = z.infer<typeof profileFields>;
type UserPatch = z.infer<typeof userPatch>;

/**
 * Blank and missing text both become undefined, so callers that must tell "cleared" from "left
 * out" look at the raw value as well.
 */
const given = (text: string | null | undefined) => text?.trim() || undefined;

/** A place that stays as it is may have been deleted from the lists since. */
function readPlace(
  store: Store,
  user: Readonly<User>,
  patch: ProfileFields,
): Pick<User, 'province' | 'city'> {
  const province = patch.province === undefined ? user.province : (given(patch.province) ?? null);
  const city = patch.city === undefined ? user.city : (given(patch.city) ?? null);
  if (province === user.province && city === user.city) return { province, city };
  // Without a province there is no city either, even if the patch names one.
  if (!province) return { province: null, city: null };
  const foundProvince = findProvince(province);
  if (!foundProvince) throw new Refusal('Invalid province');
  // Null means that no city is wanted, undefined that the province has none of that name. A patch
  // with only a new province keeps the stored city, which must then exist in the new province too.
  const foundCity = city ? findCity(store, foundProvince.id, city) : null;
  if (foundCity === undefined) throw new Refusal('Invalid city');
  return { province: foundProvince.name, city: foundCity?.name ?? null };
}

/** The account with the patch applied. Throws when a field is invalid. */
export function applyProfileFields(
  context: ServerContext,
  actor: Readonly<User>,
  user: Readonly<User>,
  patch: ProfileFields,
): User {
  const { store } = context;
  const { avatarUrl, bio, birthDateShamsi, castleLevel, fullName, gemMinerLevel, gender, xp, xpMinerLevel } =
    patch;
  // Cleared texts go in as undefined, so applyProfile leaves them alone; the clearing happens
  // below.
  const changed = applyProfile(context, user, {
    bio,
    fullName: given(fullName),
    birthDateShamsi: given(birthDateShamsi),
  });
  // Later entries win over the spread ones. For the name, undefined keeps the old one, a text
  // takes the checked one, and null or blanks give an empty text; a cleared birth date becomes
  // null instead.
  return {
    ...changed,
    ...readPlace(store, user, patch),
    fullName: fullName === undefined || given(fullName) ? changed.fullName : '',
    birthDateShamsi: birthDateShamsi === undefined || given(birthDateShamsi) ? changed.birthDateShamsi : null,
    gender: gender === undefined ? user.gender : gender,
    avatarUrl: avatarUrl === undefined ? user.avatarUrl : readAvatars(store, [user.id, actor.id], avatarUrl),
    xp: xp ?? user.xp,
    castleLevel: castleLevel ?? user.castleLevel,
    xpMinerLevel: xpMinerLevel ?? user.xpMinerLevel,
    gemMinerLevel: gemMinerLevel ?? user.gemMinerLevel,
  };
}

/** Saves the account; pictures that staff uploaded for it now belong to it. */
export function saveAccount({ store }: ServerContext, user: User): Readonly<User> {
  return store.change(() => {
    for (const address of user.avatarUrl?.split(',') ?? []) {
      const upload = store.uploads.get(uploadPathOf(address) ?? '');
      // Deleting an account finds its pictures by owner, so a picture left with the staff member
      // would stay behind.
      if (upload && upload.ownerId !== user.id) store.uploads.put({ ...upload, ownerId: user.id });
    }
    return store.users.put(user);
  });
}

/** The number is what an account is entered with, so it can be changed but not removed. */
function readNewPhone(store: Store, user: Readonly<User>, typed: string | null): string | null {
  // An account without a number can stay without one. If it has one, null goes on to readPhone as
  // empty text and is refused there.
  if (!given(typed) && !user.phone) return null;
  const phone = readPhone(typed ?? '');
  const owner = store.users.first('phone', phone);
  if (owner && owner.id !== user.id) throw new Refusal('Phone number is already in use', 409);
  return phone;
}

/** Observers change the same few fields of their own account as of a player's. */
function refuseUnlessAllowed(actor: Readonly<User>, target: Readonly<User>, patch: UserPatch) {
  if (actor.id !== target.id) refuseUnlessAbove(actor, target);
  if (actor.role === 'admin') return;
  // Anyone but an admin can change only these four fields, and of the pictures only their removal:
  // null passes, a new address does not.
  const { avatarUrl, bio: _bio, fullName: _fullName, phone: _phone, ...others } = patch;
  if (avatarUrl || Object.keys(others).length > 0) throw new Refusal('Forbidden', 403);
}

export function editUser(
  context: ServerContext,
  actor: Readonly<User>,
  user: Readonly<User>,
  patch: UserPatch,
): Readonly<User> {
  const { sessions, store } = context;
  refuseUnlessAllowed(actor, user, patch);
  const { gem = user.gem, phone, role = user.role, showStaffBadge = user.showStaffBadge } = patch;
  if (role !== user.role && user.role === 'admin') throw new Refusal('Forbidden', 403);
  // Every check runs while this argument is built, so a refused patch stores nothing.
  const changed = saveAccount(context, {
    ...applyProfileFields(context, actor, user, patch),
    phone: phone === undefined ? user.phone : readNewPhone(store, user, phone),
    gem,
    role,
    showStaffBadge,
  });
  if (role !== user.role) {
    if (role === 'normal') sessions.endBots(user.id);
    sessions.reconnect(user.id);
  }
  return changed;
}
