/*
 * Maps the names that can stand in the address's hash to the components of the scenes. The first
 * group is imported directly and is part of the page's initial load. The others are lazy, so their
 * modules are fetched when such a scene is first rendered. Since lazy expects a default export,
 * each of these imports wraps the module's named component in one.
 */
import { type ComponentType, lazy } from 'react';
import { BarsScene } from './BarsScene.tsx';
import { BeatsScene } from './BeatsScene.tsx';
import { ButtonsScene } from './ButtonsScene.tsx';
import { CastleScene } from './CastleScene.tsx';
import { DialogScene } from './DialogScene.tsx';
import { FieldsScene } from './FieldsScene.tsx';
import { FrameScene } from './FrameScene.tsx';
import { MessagesScene } from './MessagesScene.tsx';
import { MusicScene } from './MusicScene.tsx';
import { OverlaysScene } from './OverlaysScene.tsx';
import { ProfileScene } from './ProfileScene.tsx';
import { ResultScene } from './ResultScene.tsx';
import { SeatsScene } from './SeatsScene.tsx';
import { SettingsScene } from './SettingsScene.tsx';
import { SheetScene } from './SheetScene.tsx';

/**
 * A key must equal the hash without its #, as in #hot-potato. The type promises a component for
 * any string, yet an unknown name gives undefined, so whoever looks one up has to check. The order
 * here is the order of the list of links.
 */
export const scenes: Record<string, ComponentType> = {
  buttons: ButtonsScene,
  bars: BarsScene,
  fields: FieldsScene,
  dialog: DialogScene,
  sheet: SheetScene,
  frame: FrameScene,
  castle: CastleScene,
  profile: ProfileScene,
  settings: SettingsScene,
  seats: SeatsScene,
  result: ResultScene,
  messages: MessagesScene,
  overlays: OverlaysScene,
  music: MusicScene,
  beats: BeatsScene,
  boards: lazy(() => import('./BoardsScene.tsx').then(({ BoardsScene }) => ({ default: BoardsScene }))),
  crowd: lazy(() => import('./CrowdScene.tsx').then(({ CrowdScene }) => ({ default: CrowdScene }))),
  characters: lazy(() =>
    import('./CharactersScene.tsx').then(({ CharactersScene }) => ({ default: CharactersScene })),
  ),
  flow: lazy(() => import('./FlowScene.tsx').then(({ FlowScene }) => ({ default: FlowScene }))),
  disco: lazy(() => import('./DiscoScene.tsx').then(({ DiscoScene }) => ({ default: DiscoScene }))),
  arena: lazy(() => import('./ArenaScene.tsx').then(({ ArenaScene }) => ({ default: ArenaScene }))),
  'hot-potato': lazy(() =>
    import('./HotPotatoScene.tsx').then(({ HotPotatoScene }) => ({ default: HotPotatoScene })),
  ),
  'table-arena': lazy(() =>
    import('./TableArenaScene.tsx').then(({ TableArenaScene }) => ({ default: TableArenaScene })),
  ),
};
