import { z } from 'zod';

/** One GET call that `reads.ts` wants from its driver. */
export const orderShape = z.object({
  url: z.string(),
  privateKey: z.string(),
  token: z.string(),
  path: z.string(),
});
export type Order = z.infer<typeof orderShape>;

export const answerShape = z.object({ status: z.number(), etag: z.string().nullable() });
