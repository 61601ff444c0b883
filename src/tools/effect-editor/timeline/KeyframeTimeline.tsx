/*
 * Draws a layer's keys as buttons on a strip whose full width stands for `durationMs`, and turns
 * pointer and keyboard input into calls of `seek`, `move` and `remove`. During a drag only the
 * local `drag` state changes; the frames are edited once, by `move` on release. Drags and arrow
 * steps both pass through `clampKeyTime`, so a key cannot reach or cross its neighbours.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { frameHasValues } from '#board-kit/effects/editKeys.ts';
import type { EffectKeyframe } from '#board-kit/effects/effectDocument.ts';
import { clampKeyTime } from './keyDrag.ts';

interface KeyframeTimelineProps {
  frames: readonly EffectKeyframe[];
  durationMs: number;
  ms: number;
  seek: (ms: number) => void;
  move: (from: number, to: number) => void;
  remove: (ms: number) => void;
}

/**
 * `from` is the key's time in `frames` and also identifies it; `to` is the time at which it is
 * shown now, already clamped.
 */
interface KeyDrag {
  pointerId: number;
  from: number;
  to: number;
  startX: number;
}

/** A shorter movement is a click. */
const leastDrag = 2;

/** The selected layer's keys, which can be dragged and moved with the arrow keys. */
export function KeyframeTimeline({ frames, durationMs, ms, seek, move, remove }: KeyframeTimelineProps) {
  const strip = useRef<HTMLDivElement>(null);
  const [drag, setDrag] = useState<KeyDrag | null>(null);
  /** Time of the key that gets the focus once it has been moved there. */
  const focusTime = useRef<number | null>(null);

  // A moved key gets a new button, because its React key is its time. The focus therefore waits
  // until the new frames contain that time.
  useEffect(() => {
    if (focusTime.current === null || !frames.some((frame) => frame.ms === focusTime.current)) return;
    strip.current?.querySelector<HTMLElement>(`[data-time="${focusTime.current}"]`)?.focus();
    focusTime.current = null;
  }, [frames]);

  const onPointerDown = (event: PointerEvent, from: number) => {
    if (event.button !== 0 || !event.isPrimary) return;
    seek(from);
    setDrag({ pointerId: event.pointerId, from, to: from, startX: event.clientX });
    // The strip captures the pointer, so moves and the release still arrive when the pointer
    // leaves it.
    strip.current?.setPointerCapture(event.pointerId);
  };
  const onPointerMove = (event: PointerEvent) => {
    if (event.pointerId !== drag?.pointerId) return;
    const distance = event.clientX - drag.startX;
    const width = strip.current?.clientWidth ?? 0;
    const isMoved = Math.abs(distance) >= leastDrag && width > 0;
    // Pixels become milliseconds: on a strip of 400 px for 1000 ms, 10 px are 25 ms. The distance
    // counts from the start of the drag, so rounding errors do not add up.
    const wanted = isMoved ? drag.from + Math.round((distance * durationMs) / width) : drag.from;
    const to = clampKeyTime(frames, durationMs, drag.from, wanted);
    if (to !== drag.to) setDrag({ ...drag, to });
  };
  const onPointerUp = (event: PointerEvent) => {
    if (event.pointerId !== drag?.pointerId) return;
    setDrag(null);
    // After a plain click `to` still equals `from`, so no edit is made.
    if (drag.to !== drag.from) move(drag.from, drag.to);
  };
  const onKeyDown = (event: KeyboardEvent, time: number) => {
    if (event.key === 'Delete') {
      event.preventDefault();
      remove(time);
    }
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
    event.preventDefault();
    // One press moves the key by 1 ms. Beside a neighbour or at an end the clamped time is
    // unchanged, and nothing is edited.
    const to = clampKeyTime(frames, durationMs, time, time + (event.key === 'ArrowLeft' ? -1 : 1));
    if (to === time) return;
    focusTime.current = to;
    move(time, to);
  };

  // The span runs over all frames, also those without values, which get no button below.
  const first = frames[0]?.ms ?? 0;
  const last = frames.at(-1)?.ms ?? first;
  const percent = (time: number) => `${(100 * time) / durationMs}%`;
  return (
    <div
      ref={strip}
      dir="ltr"
      className="key-strip"
      onPointerMove={onPointerMove}
      onPointerUp={onPointerUp}
      onPointerCancel={() => setDrag(null)}
      onLostPointerCapture={() => setDrag(null)}
    >
      <span className="layer-span" style={{ left: percent(first), width: percent(last - first) }} />
      <span className="playhead" style={{ left: percent(ms) }} />
      {frames.filter(frameHasValues).map((frame) => {
        // While dragged, the button keeps `frame.ms` as its React key and only its shown time
        // changes, so the element survives the drag.
        const isDragged = frame.ms === drag?.from;
        const time = isDragged ? drag.to : frame.ms;
        return (
          <button
            key={frame.ms}
            type="button"
            className="key"
            style={{ left: percent(time) }}
            data-time={time}
            title={`${time} ms`}
            aria-label={`کیفریم ${time}`}
            aria-pressed={frame.ms === ms}
            onPointerDown={(event) => onPointerDown(event, frame.ms)}
            onKeyDown={(event) => onKeyDown(event, frame.ms)}
            onClick={(event) => {
              // A click made with the keyboard has a `detail` of 0. Pointer clicks have already
              // sought the time on pointer down.
              if (event.detail === 0) seek(frame.ms);
            }}
          >
            ◆{isDragged && drag.to !== drag.from && <span className="key-time">{`${time} ms`}</span>}
          </button>
        );
      })}
    </div>
  );
}
