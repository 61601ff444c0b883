import { readPhone } from './players/phone.ts';

const limitMs = 10_000;

/** One-time codes on their way from a server to a test; each is read once. */
export function createSentCodes() {
  const codes = new Map<string, string>();
  return {
    add: (phone: string, code: string) => void codes.set(phone, code),

    /** Waits for the code, which may arrive after the server's answer. */
    async read(typedPhone: string): Promise<string> {
      const phone = readPhone(typedPhone);
      for (const end = Date.now() + limitMs; Date.now() < end; ) {
        const code = codes.get(phone);
        if (code) {
          codes.delete(phone);
          return code;
        }
        await new Promise((resolve) => setTimeout(resolve, 10));
      }
      throw new Error(`No code was sent to ${phone}.`);
    },
  };
}
