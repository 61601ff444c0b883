/*
 * Keeps developer switches in a store whose starting values come from local storage, read once
 * while the module is evaluated. Stored JSON passes through `pickOptions`, which fills the gaps
 * with defaults. Setters replace one switch, and the subscriber then writes the options back
 * through the same function. A manual edit of storage therefore takes effect at the next load, and
 * a setter called before that overwrites it.
 */
import { createStore } from 'zustand/vanilla';

/** Switches for developers, without a UI: set them in local storage. */
interface DeveloperOptions {
  developerMode: boolean;
  isDeveloperPanelOpen: boolean;
  showDeviceAspectGuides: boolean;
  showPerfOverlay: boolean;
  arena3DMovementPrediction: boolean;
  football: { showColliders: boolean };
  hotPotato: { showBombTimer: boolean };
}

interface DeveloperOptionsState extends DeveloperOptions {
  setDeveloperMode: (value: boolean) => void;
  setIsDeveloperPanelOpen: (value: boolean) => void;
  setShowDeviceAspectGuides: (value: boolean) => void;
  setShowPerfOverlay: (value: boolean) => void;
  setArena3DMovementPrediction: (value: boolean) => void;
  setFootballShowColliders: (value: boolean) => void;
  setHotPotatoShowBombTimer: (value: boolean) => void;
}

const storageKey = 'nuvaro-developer';

/** The stored options; missing and null ones get their defaults. */
function pickOptions(stored: Partial<DeveloperOptions>): DeveloperOptions {
  // Naming the options one by one leaves out the setters when the whole state is passed in. In the
  // nested objects the stored keys come last, so a stored false wins over a default of true.
  return {
    developerMode: stored.developerMode ?? false,
    isDeveloperPanelOpen: stored.isDeveloperPanelOpen ?? true,
    showDeviceAspectGuides: stored.showDeviceAspectGuides ?? false,
    showPerfOverlay: stored.showPerfOverlay ?? false,
    arena3DMovementPrediction: stored.arena3DMovementPrediction ?? true,
    football: { showColliders: true, ...stored.football },
    hotPotato: { showBombTimer: false, ...stored.hotPotato },
  };
}

function readOptions(): DeveloperOptions {
  try {
    // A missing entry is read as '{}'. A stored "null" parses to null, which the second fallback
    // turns into an empty object.
    return pickOptions(JSON.parse(localStorage.getItem(storageKey) ?? '{}') ?? {});
  } catch {
    return pickOptions({});
  }
}

export const developerOptionsStore = createStore<DeveloperOptionsState>()((set) => ({
  ...readOptions(),
  setDeveloperMode: (developerMode) => set({ developerMode }),
  setIsDeveloperPanelOpen: (isDeveloperPanelOpen) => set({ isDeveloperPanelOpen }),
  setShowDeviceAspectGuides: (showDeviceAspectGuides) => set({ showDeviceAspectGuides }),
  setShowPerfOverlay: (showPerfOverlay) => set({ showPerfOverlay }),
  setArena3DMovementPrediction: (arena3DMovementPrediction) => set({ arena3DMovementPrediction }),
  // `set` merges only the top level, so the nested object is copied to keep its other keys.
  setFootballShowColliders: (showColliders) =>
    set(({ football }) => ({ football: { ...football, showColliders } })),
  setHotPotatoShowBombTimer: (showBombTimer) =>
    set(({ hotPotato }) => ({ hotPotato: { ...hotPotato, showBombTimer } })),
}));

developerOptionsStore.subscribe((state) => {
  try {
    localStorage.setItem(storageKey, JSON.stringify(pickOptions(state)));
  } catch {
    // Without storage the options last until a reload.
  }
});
