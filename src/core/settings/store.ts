import { createStore } from 'zustand/vanilla';
import {
  defaultGraphicsQuality,
  type GraphicsChoice,
  type GraphicsQuality,
  isGraphicsQuality,
} from './graphics.ts';

/** Volumes are whole percents. */
export interface SettingsRecord {
  soundVolume: number;
  musicVolume: number;
  /** Of the other players' live voices; at 0 the user is deafened. */
  voiceVolume: number;
  notificationsEnabled: boolean;
  graphicsQuality: GraphicsQuality;
  /** The user picked the quality: detection leaves it alone. */
  graphicsQualityManual: boolean;
  /** The detection that produced or confirmed the quality. */
  graphicsDetectVersion: number;
}

interface SettingsState extends SettingsRecord {
  setSoundVolume: (volume: number) => void;
  setMusicVolume: (volume: number) => void;
  setVoiceVolume: (volume: number) => void;
  setNotificationsEnabled: (enabled: boolean) => void;
  setGraphicsQuality: (choice: GraphicsChoice) => void;
  /** What a board's first frames have shown. */
  applyAutoGraphicsQuality: (quality: GraphicsQuality) => void;
}

const storageKey = 'nuvaro-settings';

/** Raise it to measure every device anew whose user has not picked a quality. */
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

/** The seven fields, each from `source` where it has the right type there. */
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

/** Kept over reloads and sign-outs. Whoever plays sound or voice subscribes to the volumes. */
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

settingsStore.subscribe((state) => {
  try {
    localStorage.setItem(storageKey, JSON.stringify(pickSettings({ ...state })));
  } catch {
    // The settings hold for this page's life.
  }
});
