import type { Game } from '../store/games.ts';
import { findGameModule } from './modules.ts';

/** A game opens by itself with the version that brings its module, unless staff have closed it. */
export const gameStatus = ({ slug, status }: Readonly<Game>): Game['status'] =>
  status === 'active' && !findGameModule(slug) ? 'coming_soon' : status;
