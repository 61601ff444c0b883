/*
 * Re-renders a component when the app is paused or resumed.
 */
import { useSyncExternalStore } from 'react';
import { isAppPaused, subscribeAppPaused } from './appPause.ts';

export const useAppPaused = () => useSyncExternalStore(subscribeAppPaused, isAppPaused);
