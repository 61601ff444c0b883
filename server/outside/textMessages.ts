/** Sends a one-time code to a phone. */
export type SendCode = (phone: string, code: string) => Promise<void>;

/** Stands in for a text message provider: prints the code on the server's terminal. */
export const printCode: SendCode = async (phone, code) => {
  console.log(`Sign-in code for ${phone}: ${code}`);
};

/** For production, where no provider is set up and codes must not be logged. */
export const refuseCode: SendCode = async () => {
  throw new Error('No text message provider is configured.');
};
