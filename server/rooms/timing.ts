/** How long a disconnected member keeps seat and match. */
export const graceMs = 60_000;
/** How long no bot takes the seat of an invited friend, or of a bot that the owner has removed. */
export const keptSeatMs = 60_000;
/** How often bots check the waiting rooms. */
export const botRoundMs = 500;
/** How often the rooms that bots open are checked; a window opens at most one room at a time. */
export const fakeRoomRoundMs = 1000;
/** Delay before a bot becomes ready. */
export const botReadyMs = { least: 1000, most: 2000 };
export const botThinkingMs = { least: 700, most: 2500 };
/** The same for a move without a choice, such as a roll of the dice. */
export const botForcedMs = { least: 700, most: 1000 };
