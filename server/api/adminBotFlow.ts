/*
 * Serves the bot flow to staff, takes a new one together with the id of who saved it, and lists
 * the games a flow can name: active ones whose definition has the type `game`.
 */
import { getGameDefinition } from '#rules/catalogue.ts';
import { readFlow, saveFlow } from '../bots/flow/document.ts';
import { gameStatus } from '../games/status.ts';
import type { RouteFamily } from './api.ts';

/**
 * Replaces the default limit of 1 MB for this one call.
 */
const mostBytes = 2 * 1024 * 1024;

/** The graph by which bots behave in rooms. */
export const adminBotFlow: RouteFamily = (api, context) => {
  const { store } = context;
  api.staff('GET', '/admin/bot-flow', () => readFlow(store));
  api.staff('PUT', '/admin/bot-flow', ({ request, user }) => saveFlow(context, user.id, request.body), {
    mostBytes,
  });
  api.staff('GET', '/admin/bot-flow/games', () =>
    [...store.games.all()]
      .filter((game) => gameStatus(game) === 'active' && getGameDefinition(game.slug)?.type === 'game')
      .map(({ name, slug }) => ({ slug, name })),
  );
};
