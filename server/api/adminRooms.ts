/*
 * Lets staff poll the list of all rooms and close a room, with a message in Persian that support
 * closed it.
 */
import { z } from 'zod';
import { roomOrRefuse } from '../rooms/entry.ts';
import { closeRoom } from '../rooms/leave.ts';
import { createPolledList, writeRow } from '../staff/polledList.ts';
import { listAllRooms } from '../staff/rooms.ts';
import type { RouteFamily } from './api.ts';

export const adminRooms: RouteFamily = (api, context) => {
  const { games, rooms, users } = context.store;
  // Made once for the family, so all callers share it. The rows draw on all three tables, hence
  // the sum.
  const list = createPolledList(
    () => rooms.revision + users.revision + games.revision,
    () => listAllRooms(context).map(writeRow),
  );

  api.staff('GET', '/admin/rooms', (call) =>
    list.answer(call, call.query(z.object({ etag: z.string().optional() })).etag),
  );
  api.staff('DELETE', '/admin/rooms/:roomId', ({ param }) => {
    closeRoom(context, roomOrRefuse(context, param('roomId')), 'پشتیبانی این اتاق را بست.');
    return {};
  });
};
