/** Selects the bone whose joint is clicked. */
export function wireBonePicking() {}
