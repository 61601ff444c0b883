/*
 * Checks what staff typed into the settings cards. Each function trims the text and returns either
 * the value to save or a message for the user, which callers tell apart by `typeof`. The functions
 * keep no state and send nothing themselves.
 */
import {
  announcementMaxChars,
  maintenanceMessage,
  releaseNoteItemMaxChars,
  releaseNoteMaxItems,
  releaseVersionMaxChars,
} from '#rules/administrativeDefaults.ts';
import type { ReleaseSettings, SwitchedMessage } from '#rules/records/account.ts';

const closureMaxChars = 500;

/** What the closure card sends, or why it may not be sent. */
export function readClosure(enabled: boolean, text: string): SwitchedMessage | string {
  // Blank text becomes the default message, so a closure is not refused for lack of one.
  const message = text.trim() || maintenanceMessage;
  return message.length > closureMaxChars ? 'پیام نباید بیشتر از ۵۰۰ کاراکتر باشد' : { enabled, message };
}

/**
 * A blank message is refused only when switching on. An announcement that is off may be saved
 * empty.
 */
export function readAnnouncement(enabled: boolean, text: string): SwitchedMessage | string {
  const message = text.trim();
  if (message.length > announcementMaxChars) {
    return `پیام نباید بیشتر از ${announcementMaxChars} کاراکتر باشد`;
  }
  return enabled && !message ? 'برای فعال‌سازی اطلاع‌رسانی باید پیام وارد شود' : { enabled, message };
}

/** Each line of `notes` is one item of the changelog. */
export function readRelease(
  versionText: string,
  notes: string,
  softUpdateEnabled: boolean,
): ReleaseSettings | string {
  const version = versionText.trim();
  const lines = notes.split(/\r?\n/).map((line) => line.trim());
  // Empty lines go before the checks below, so they do not count towards the maximum: "a\n\nb" is
  // two items.
  const changelog = lines.filter(Boolean);
  // The first broken rule decides the message, the version before the changelog.
  if (!version) return 'نسخه فعلی را وارد کنید';
  if (version.length > releaseVersionMaxChars) {
    return `نسخه نباید بیشتر از ${releaseVersionMaxChars} کاراکتر باشد`;
  }
  if (changelog.length > releaseNoteMaxItems) {
    return `حداکثر ${releaseNoteMaxItems} مورد برای تغییرات مجاز است`;
  }
  if (changelog.some((line) => line.length > releaseNoteItemMaxChars)) {
    return `هر مورد تغییرات نباید بیشتر از ${releaseNoteItemMaxChars} کاراکتر باشد`;
  }
  return { version, changelog, softUpdateEnabled };
}
