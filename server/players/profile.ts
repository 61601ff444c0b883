/*
 * Checks a patch of profile fields and applies it to a copy of the account. `profilePatch` settles
 * the types, and the readers here and in the neighbouring modules check and normalise the values.
 * `applyProfile` runs the readers one by one and gathers their refusals, so that a player sees all
 * faults at once. Nothing is saved here: the caller has to store the returned account.
 */
import { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { uploadPathOf } from '../files/origin.ts';
import { Refusal } from '../refusal.ts';
import { findCity, findProvince } from '../seed/places.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { readName } from './name.ts';
import { readBirthDate } from './persianDate.ts';

const bioMaxLength = 500;
const placeMaxLength = 64;
const avatarsMax = 30;

export const fullNameShape = z.string('Full name is invalid');

/**
 * A field left out stays as it is. Null clears the bio and the pictures, but leaves birth date,
 * gender and place unchanged.
 */
export const profilePatch = z.object({
  fullName: fullNameShape.optional(),
  birthDateShamsi: z.string('Birth date is invalid').nullish(),
  gender: z.enum(['male', 'female']).nullish(),
  province: z.string('Invalid province').nullish(),
  city: z.string('Invalid city').nullish(),
  bio: z.string().nullish(),
  avatarUrl: z.string().nullish(),
});
type ProfilePatch = z.infer<typeof profilePatch>;

function readBio(text: string | null): string | null {
  // Text of blanks alone becomes null, and the limit applies to the trimmed text.
  const bio = text?.trim() || null;
  if (bio && bio.length > bioMaxLength) throw new Refusal(`Bio must be at most ${bioMaxLength} characters`);
  return bio;
}

/** A city without a province is looked up in the profile's province. */
function readPlace(store: Store, user: Readonly<User>, patch: ProfilePatch): Pick<User, 'province' | 'city'> {
  // Only null or a missing field falls back to the stored place. An empty string does not, and is
  // reported as a missing province.
  const province = (patch.province ?? user.province ?? '').trim();
  const city = (patch.city ?? user.city ?? '').trim();
  const faults: string[] = [];
  if (!province) faults.push('Province is required');
  if (!city) faults.push('City is required');
  if (faults.length > 0) throw new Refusal(faults.join('\n'));
  if (province.length > placeMaxLength) throw new Refusal('Province is too long');
  if (city.length > placeMaxLength) throw new Refusal('City is too long');
  // Staff may have deleted the city in which the player lives.
  if (province === user.province && city === user.city) return { province, city };
  const foundProvince = findProvince(province);
  if (!foundProvince) throw new Refusal('Invalid province');
  const foundCity = findCity(store, foundProvince.id, city);
  if (!foundCity) throw new Refusal('Invalid city');
  // Stores the names from the records found, not the text that was sent.
  return { province: foundProvince.name, city: foundCity.name };
}

/** Only pictures that these accounts uploaded, each once: other players' clients fetch these URLs. */
export function readAvatars(store: Store, ownerIds: UserId[], text: string | null): string | null {
  // Null or empty text splits into one empty address, which the filter removes, so the result is
  // null.
  const named = [...new Set((text ?? '').split(',').map((address) => address.trim()))].filter(Boolean);
  // Staff or another tab may have deleted a picture since.
  const addresses = named.filter((address) => {
    const path = uploadPathOf(address);
    // An address for which `uploadPathOf` gives null stays in, so that the ownership check below
    // decides on it instead of it vanishing silently.
    return path === null || store.uploads.get(path) !== undefined;
  });
  const isOwn = (address: string) => {
    const upload = store.uploads.get(uploadPathOf(address) ?? '');
    return upload?.purpose === 'avatar' && ownerIds.includes(upload.ownerId);
  };
  // Counted after duplicates and deleted pictures have gone, so these do not use up the limit.
  if (addresses.length > avatarsMax) {
    throw new Refusal(`حداکثر ${avatarsMax} تصویر می‌توانید داشته باشید؛ اول یکی را حذف کنید.`);
  }
  if (!addresses.every(isOwn)) throw new Refusal('تصویر نمایه نامعتبر است.');
  return addresses.join(',') || null;
}

/** The account with the patch applied. Throws when fields are invalid, with a line for each fault. */
export function applyProfile(context: ServerContext, user: Readonly<User>, patch: ProfilePatch): User {
  const { now, store } = context;
  const { avatarUrl, bio, birthDateShamsi, city, fullName, gender, province } = patch;
  // A copy, so the account passed in keeps its old values even when a later field is refused.
  const changed: User = { ...user };
  const faults: string[] = [];
  // Assigns only after `read` has succeeded, so a refused field leaves the copy untouched. Errors
  // other than a refusal are passed on, since they are not faults in the player's input.
  const change = (read: () => Partial<User>) => {
    try {
      Object.assign(changed, read());
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      faults.push(error.message);
    }
  };
  if (fullName !== undefined) change(() => ({ fullName: readName(context, fullName) }));
  if (typeof birthDateShamsi === 'string')
    change(() => ({ birthDateShamsi: readBirthDate(birthDateShamsi, now()) }));
  if (gender) changed.gender = gender;
  // One call for both fields, as a city is valid only within its province. With both missing its
  // refusal has two lines, which fit the joined message below.
  if (province !== undefined || city !== undefined) change(() => readPlace(store, user, patch));
  if (bio !== undefined) change(() => ({ bio: readBio(bio) }));
  if (avatarUrl !== undefined) change(() => ({ avatarUrl: readAvatars(store, [user.id], avatarUrl) }));
  if (faults.length > 0) throw new Refusal(faults.join('\n'));
  return changed;
}
