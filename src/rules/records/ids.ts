/**
 * The two names of a user. A plain text is accepted as either, but the one is not accepted as the other, so that a
 * mixed-up id fails the type check. `kind` exists for the type checker only.
 */

/** UUID of a user. */
export type UserId = string & { readonly kind?: 'user id' };

/** Public handle of a user, twelve digits. */
export type UserHandle = string & { readonly kind?: 'user handle' };

/** Where either name is accepted. */
export type UserReference = UserId | UserHandle;
