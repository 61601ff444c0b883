/** The last seven seconds of a turn. */
import { finish } from '../synth/finish.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { strike } from '../synth/strike.ts';
import { mixInto, silence, type Wave } from '../synth/wave.ts';

/** Ticks every half second, twice as fast from the third second on and again in the last two. */
export function countdown(): Wave {
  const out = silence(7);
  const tick = (hz: number) =>
    strike(
      [
        [hz * 0.52, 0.07, 0.6],
        [hz, 0.06, 1],
        [hz * 1.62, 0.05, 0.7],
        [hz * 2.4, 0.03, 0.5],
      ],
      { contactMs: 0.15, noise: 0.3, noiseHz: 3500, seed: hz },
    );
  const high = tick(2050),
    low = tick(1620);
  let turn = 0;
  for (let at = 0; at < 6.99; at += at < 3 ? 0.5 : at < 5 ? 0.25 : 0.125)
    mixInto(out, turn++ % 2 ? low : high, at, 0.7 + 0.043 * at);
  return finish(inRoom(out, rooms.room, 0.12), { seconds: 7, fade: 0.03, press: 2.5 });
}
