/** An error in a game's own code: unlike one of the store, it would come again at every try. */
export class GameFailure extends Error {
  constructor(cause: unknown) {
    super('The game has failed', { cause });
    this.name = 'GameFailure';
  }
}

/** Runs code of a game and throws its errors as `GameFailure`. */
export function runGame<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    throw error instanceof GameFailure ? error : new GameFailure(error);
  }
}
