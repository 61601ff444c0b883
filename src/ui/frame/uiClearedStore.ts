import { createStore } from 'zustand/vanilla';

interface UiClearedState {
  /** Header and navigation are out of view and the background is near: a moment of the castle. */
  uiCleared: boolean;
  setUiCleared: (uiCleared: boolean) => void;
}

export const uiClearedStore = createStore<UiClearedState>()((set) => ({
  uiCleared: false,
  setUiCleared: (uiCleared) => set({ uiCleared }),
}));
