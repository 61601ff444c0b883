import { normalizeSearchText } from '#rules/bot-flow/searchText.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import { supportAccount } from '../social/support.ts';

export const nameMaxLength = 128;

const lineBreaks = /[\t-\r\u0085\u2028\u2029]+/g;
/** Characters that control devices or turn the direction of the text around the name. */
const controls = /[\p{Cc}\p{Bidi_Control}]/gu;
/** Whatever leaves no ink. */
const blanks = /[\s\p{Default_Ignorable_Code_Point}\u2800]/gu;

/** The form in which names are the same to a reader. */
const lookOf = (name: string) => normalizeSearchText(name).replace(blanks, '');

/** A player's or bot's name as it is stored. */
export function readName(context: Pick<ServerContext, 'now' | 'store'>, text: string): string {
  const name = text.replace(lineBreaks, ' ').replace(controls, '').trim();
  const look = lookOf(name);
  if (look === '') throw new Refusal('Name must be at least 1 character');
  if (name.length > nameMaxLength) throw new Refusal(`Name must be at most ${nameMaxLength} characters`);
  if (look === lookOf(supportAccount(context).fullName)) {
    throw new Refusal('این نامِ پشتیبانی است. نام دیگری انتخاب کنید.');
  }
  return name;
}
