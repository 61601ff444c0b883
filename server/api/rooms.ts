import type { RouteFamily } from './api.ts';

export const rooms: RouteFamily = (api, { whereabouts }) => {
  api.user('GET', '/rooms/current-membership', ({ user }) => whereabouts.get(user.id) ?? null);
};
