import type { SmsCredit } from '#rules/records/staffServer.ts';
import { Refusal } from '../refusal.ts';
import type { Store } from '../store.ts';

export interface TextMessages {
  /** Where codes arrive: on phones, on the server's terminal, or nowhere. */
  codesArrive: 'phone' | 'terminal' | 'nowhere';
  /** Sends a one-time code to a phone. */
  sendCode: (phone: string, code: string) => Promise<void>;
  /** Reads what is left on the account with the provider. */
  readSmsCredit: () => Promise<SmsCredit>;
}

const firstBalanceRials = 5_000_000;
const codePriceRials = 1150;

/** Stands in for a text message provider: prints the code on the server's terminal and charges a test account. */
export function createTestMessages(store: Store): TextMessages {
  const balance = () => store.smsAccounts.get('test')?.balanceRials ?? firstBalanceRials;
  return {
    codesArrive: 'terminal',
    async sendCode(phone, code) {
      store.smsAccounts.put({ id: 'test', balanceRials: Math.max(0, balance() - codePriceRials) });
      console.log(`Sign-in code for ${phone}: ${code}`);
    },
    async readSmsCredit() {
      const balanceRials = balance();
      return { balanceRials, credit: balanceRials / codePriceRials, fetchedAt: new Date().toISOString() };
    },
  };
}

/** For production, where no provider is set up and codes must not be logged. */
export const noMessages: TextMessages = {
  codesArrive: 'nowhere',
  async sendCode() {
    throw new Error('No text message provider is configured.');
  },
  async readSmsCredit() {
    throw new Refusal('هیچ سامانهٔ پیامکی تنظیم نشده است.', 409);
  },
};
