/** Brings a one-time code to a phone. */
export type SendCode = (phone: string, code: string) => Promise<void>;

/** Stands in for a text message provider: whoever runs the server reads the code at its terminal. */
export const printCode: SendCode = async (phone, code) => {
  console.log(`Sign-in code for ${phone}: ${code}`);
};

/** Real players' codes have no place in a log, and no provider is set up. */
export const refuseCode: SendCode = async () => {
  throw new Error('No text message provider is configured.');
};
