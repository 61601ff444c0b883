import type { Game } from '../store/games.ts';
import { findGameModule } from './modules.ts';

/** A new game opens as soon as the server has its module, unless staff have closed it. */
export const gameStatus = ({ slug, status }: Readonly<Game>): Game['status'] =>
  status === 'active' && !findGameModule(slug) ? 'coming_soon' : status;
