import type { GameEvent } from '#rules/records/match.ts';

const rememberedIds = 256;

/** Passes each event of a match to one handler, once and one at a time. */
export class MatchEventQueue {
  queue: GameEvent[] = [];
  running = false;
  handler: ((event: GameEvent) => void | Promise<void>) | null = null;
  /** Oldest first. */
  seen = new Set<string>();

  setHandler(handler: (event: GameEvent) => void | Promise<void>) {
    this.handler = handler;
  }

  enqueue(events: readonly GameEvent[]) {
    for (const event of events) {
      if (this.seen.has(event.id)) continue;
      this.seen.add(event.id);
      this.queue.push(event);
      const [oldest] = this.seen;
      if (this.seen.size > rememberedIds && oldest !== undefined) this.seen.delete(oldest);
    }
    this.pump();
  }

  /** Drops waiting events. The one that is being handled is finished before another begins. */
  clear() {
    this.queue = [];
  }

  async pump(): Promise<void> {
    if (this.running) return;
    this.running = true;
    try {
      for (let event = this.queue.shift(); event; event = this.queue.shift()) await this.handler?.(event);
    } finally {
      this.running = false;
      if (this.queue.length > 0) this.pump();
    }
  }
}
