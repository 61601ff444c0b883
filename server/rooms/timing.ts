/** How long a member without a connection keeps seat and match. */
export const graceMs = 60_000;
/** How often the bots look around. */
export const botRoundMs = 500;
/** Bots say that they are ready after a moment, then move after some thought. */
export const botReadyMs = { least: 1000, most: 2000 };
export const botThinkingMs = { least: 700, most: 2500 };
