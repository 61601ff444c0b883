import { createStore } from 'zustand/vanilla';

interface UiClearedState {
  /** Header and navigation bar are hidden and the background is zoomed in, to show the castle. */
  uiCleared: boolean;
  setUiCleared: (uiCleared: boolean) => void;
}

export const uiClearedStore = createStore<UiClearedState>()((set) => ({
  uiCleared: false,
  setUiCleared: (uiCleared) => set({ uiCleared }),
}));
