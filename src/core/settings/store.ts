import { createStore } from 'zustand/vanilla';
import {
  defaultGraphicsQuality,
  type GraphicsChoice,
  type GraphicsQuality,
  isGraphicsQuality,
} from './graphics.ts';

/** Volumes are integers from 0 to 100. */
export interface SettingsRecord {
  soundVolume: number;
  musicVolume: number;
  /** Volume of other players in voice chat; at 0 the user is deafened. */
  voiceVolume: number;
  notificationsEnabled: boolean;
  graphicsQuality: GraphicsQuality;
  /** The user chose the quality himself, so automatic detection must not change it. */
  graphicsQualityManual: boolean;
  /** Version of the detection that determined the quality. */
  graphicsDetectVersion: number;
}

interface SettingsState extends SettingsRecord {
  setSoundVolume: (volume: number) => void;
  setMusicVolume: (volume: number) => void;
  setVoiceVolume: (volume: number) => void;
  setNotificationsEnabled: (enabled: boolean) => void;
  setGraphicsQuality: (choice: GraphicsChoice) => void;
  /** Sets the quality that the first frames of a board allow. */
  applyAutoGraphicsQuality: (quality: GraphicsQuality) => void;
}

const storageKey = 'nuvaro-settings';

/** Increment it to repeat the detection on every device whose user has not chosen a quality. */
const GRAPHICS_DETECT_VERSION = 5;

const detected = (graphicsQuality: GraphicsQuality) => ({
  graphicsQuality,
  graphicsQualityManual: false,
  graphicsDetectVersion: GRAPHICS_DETECT_VERSION,
});

const defaultSettings: SettingsRecord = {
  soundVolume: 50,
  musicVolume: 25,
  voiceVolume: 100,
  notificationsEnabled: true,
  ...detected(defaultGraphicsQuality()),
};

/** Takes each field from `source` if it has the right type there, else the default. */
function pickSettings(source: Partial<Record<string, unknown>>): SettingsRecord {
  const number = (key: keyof SettingsRecord, fallback: number) => {
    const value = source[key];
    return typeof value === 'number' ? value : fallback;
  };
  const flag = (key: keyof SettingsRecord, fallback: boolean) => {
    const value = source[key];
    return typeof value === 'boolean' ? value : fallback;
  };
  const settings = {
    soundVolume: number('soundVolume', defaultSettings.soundVolume),
    musicVolume: number('musicVolume', defaultSettings.musicVolume),
    voiceVolume: number('voiceVolume', defaultSettings.voiceVolume),
    notificationsEnabled: flag('notificationsEnabled', defaultSettings.notificationsEnabled),
    graphicsQualityManual: flag('graphicsQualityManual', false),
    graphicsDetectVersion: number('graphicsDetectVersion', 0),
  };
  const { graphicsQuality } = source;
  const isCurrent =
    settings.graphicsQualityManual || settings.graphicsDetectVersion === GRAPHICS_DETECT_VERSION;
  return isCurrent && isGraphicsQuality(graphicsQuality)
    ? { ...settings, graphicsQuality }
    : { ...settings, ...detected(defaultGraphicsQuality()) };
}

function readSettings(): SettingsRecord {
  try {
    return pickSettings(JSON.parse(localStorage.getItem(storageKey) ?? '{}') ?? {});
  } catch {
    return defaultSettings;
  }
}

/** Persisted over reloads and sign-outs. Players of sound and voice subscribe to the volumes. */
export const settingsStore = createStore<SettingsState>()((set) => ({
  ...readSettings(),
  setSoundVolume: (soundVolume) => set({ soundVolume }),
  setMusicVolume: (musicVolume) => set({ musicVolume }),
  setVoiceVolume: (voiceVolume) => set({ voiceVolume }),
  setNotificationsEnabled: (notificationsEnabled) => set({ notificationsEnabled }),
  setGraphicsQuality: (choice) =>
    set(({ graphicsQuality }) =>
      choice === 'auto' ? detected(graphicsQuality) : { ...detected(choice), graphicsQualityManual: true },
    ),
  applyAutoGraphicsQuality: (quality) =>
    set((settings) =>
      settings.graphicsQualityManual || settings.graphicsQuality === quality ? settings : detected(quality),
    ),
}));

/** Taking over another tab's settings must not answer it with this tab's. */
let isFollowing = false;

// Without this a tab would write its old settings back with its next change.
globalThis.addEventListener?.('storage', ({ key }) => {
  if (key !== storageKey) return;
  const { graphicsQuality, graphicsQualityManual } = settingsStore.getState();
  const stored = readSettings();
  // Another quality rebuilds the board; unless somebody has chosen one, each tab keeps its own.
  const isDetected = !stored.graphicsQualityManual && !graphicsQualityManual;
  isFollowing = true;
  settingsStore.setState(isDetected ? { ...stored, graphicsQuality } : stored);
  isFollowing = false;
});

settingsStore.subscribe((state) => {
  if (isFollowing) return;
  try {
    localStorage.setItem(storageKey, JSON.stringify(pickSettings({ ...state })));
  } catch {
    // Without storage the settings last until a reload.
  }
});
