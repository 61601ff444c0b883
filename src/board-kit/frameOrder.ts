/**
 * Priorities of `useFrame`: the lowest runs first. They must be negative, as a positive one stops react-three-fiber from
 * rendering the scene.
 */
export const frameOrder = { scene: -4, characters: -3, camera: -2, environment: -1 } as const;
