import { serverMessageTranslations } from './serverMessages.ts';

/** Messages with a number, which is inserted as the server wrote it. */
const serverMessagePatterns: [RegExp, (limit: string) => string][] = [
  [/^Message must be (\d+) characters or fewer$/, (limit) => `پیام باید حداکثر ${limit} کاراکتر باشد`],
  [/^Name must be at most (\d+) characters$/, (limit) => `نام باید حداکثر ${limit} کاراکتر باشد`],
];

/** Persian text of a server message; unknown messages are returned unchanged. */
export function translateServerMessage(text: string): string {
  const message = text.trim();
  const translation = serverMessageTranslations.get(message);
  if (translation) return translation;
  for (const [pattern, translate] of serverMessagePatterns) {
    const limit = pattern.exec(message)?.[1];
    if (limit) return translate(limit);
  }
  // A form with several faults.
  if (message.includes('\n')) return message.split('\n').map(translateServerMessage).join('\n');
  return message;
}
