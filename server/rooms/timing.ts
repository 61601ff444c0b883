/** How long a disconnected member keeps seat and match. */
export const graceMs = 60_000;
/** How often bots check the waiting rooms. */
export const botRoundMs = 500;
/** Delay before a bot becomes ready. */
export const botReadyMs = { least: 1000, most: 2000 };
export const botThinkingMs = { least: 700, most: 2500 };
