import { serverMessageTranslations } from './serverMessages.ts';

/** Messages that hold a number, which is shown with the server's own digits. */
const serverMessagePatterns: [RegExp, (limit: string) => string][] = [
  [/^Message must be (\d+) characters or fewer$/, (limit) => `پیام باید حداکثر ${limit} کاراکتر باشد`],
  [/^Name must be at most (\d+) characters$/, (limit) => `نام باید حداکثر ${limit} کاراکتر باشد`],
];

/** What the server says, in Persian; an unknown text stays as it is. */
export function translateServerMessage(text: string): string {
  const message = text.trim();
  const translation = serverMessageTranslations.get(message);
  if (translation) return translation;
  for (const [pattern, translate] of serverMessagePatterns) {
    const limit = pattern.exec(message)?.[1];
    if (limit) return translate(limit);
  }
  return message;
}
