import type { ChannelFamily } from './connection.ts';

/** Every family of channel events that clients may send. */
export const channelFamilies: ChannelFamily[] = [];
