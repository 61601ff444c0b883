import { promisify } from 'node:util';
import { constants, gzip } from 'node:zlib';

const gzipText = promisify(gzip);

/** Fast rather than small: for answers of megabytes on their way to a phone. */
export const compress = (body: string | Buffer) => gzipText(body, { level: constants.Z_BEST_SPEED });
