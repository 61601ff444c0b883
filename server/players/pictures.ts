import type { ServerContext } from '../context.ts';
import { storedUploadUrl } from '../files/origin.ts';
import type { Upload } from '../store/accounts.ts';

/** Deletes an uploaded profile picture and removes it from its owner's profile. */
export async function deletePicture({ store, uploads }: ServerContext, upload: Upload) {
  const owner = store.users.get(upload.ownerId);
  const url = storedUploadUrl(upload.id);
  const left = owner?.avatarUrl?.split(',').filter((address) => address !== url);
  if (owner && left) store.users.put({ ...owner, avatarUrl: left.join(',') || null });
  await uploads.remove(upload);
}
