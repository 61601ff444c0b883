/** Shows the gun in the hand while one of its clips plays. */
export function updateGunPreview() {}
