/*
 * Gives pageOnDemand a dynamic import that resolves to the OwnProfile component.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';

export const ProfilePage = pageOnDemand(() =>
  import('./profile/OwnProfile.tsx').then((module) => module.OwnProfile),
);
