/*
 * Shows a laser-runner match and links it to the server. Snapshots go into one long-lived LiveRun,
 * and only the few values that the text needs are copied into React state. The 3D scene gets the
 * same run and clock objects as props. An action goes the other way: it is checked against the
 * run, applied locally, and then sent with the same time and sequence number.
 */
import { Canvas } from '@react-three/fiber';
import { Suspense, useEffect, useMemo, useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { ActionButton } from '#board-kit/realtime/arena/ActionButton.tsx';
import { inputMessage, listenToSnapshots } from '#board-kit/realtime/stream.ts';
import { useWrittenMessages } from '#board-kit/seats/nameTag.ts';
import { getSocket } from '#core/channel.ts';
import { recordServerTime } from '#core/match/clock.ts';
import { readSessionToken } from '#core/session/store.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { LaserRunnerState, RunnerAction } from '#rules/records/realtime.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { CourseClock } from './courseClock.ts';
import { LaserRunnerScene } from './LaserRunnerScene.tsx';
import { LiveRun } from './liveRun.ts';
import { useRunnerControls } from './useRunnerControls.ts';

const persianNumber = new Intl.NumberFormat('fa-IR');

/** The text about the match's end or that the user is out; null while he runs, and for a watcher. */
function describe({ matchWinnerUserId, status }: LaserRunnerState, userId: UserId | null, isOut: boolean) {
  // Being out matters only before the finish; afterwards the result replaces the watching text,
  // also for those who fell.
  if (status !== 'finished') return isOut ? 'حذف شدی · در حال تماشای بازمانده‌ها' : null;
  if (matchWinnerUserId === null) return 'هیچ‌کس از موج آخر عبور نکرد';
  return matchWinnerUserId === userId ? 'برنده شدی' : 'مسابقه تمام شد';
}

export function Board(props: BoardProps<LaserRunnerState>) {
  const { currentUserId, inputEnabled, matchId, nameByPlayerId, quality, roomId, state } = props;
  const { players, status } = state;
  // Created on the first render only, so the scene and the socket listener share one instance.
  // Later changes of players or currentUserId do not rebuild it.
  const [run] = useState(() => new LiveRun(players, currentUserId));
  const [clock] = useState(() => new CourseClock());
  // Until the first accepted snapshot, everyone counts as running.
  const [running, setRunning] = useState(players.length);
  const [isOut, setOut] = useState(false);
  const [hasActed, setHasActed] = useState(false);
  // Kept in state rather than a ref: setting it renders again, and only then is the Canvas
  // mounted, with a real element for its labels.
  const [labelHost, setLabelHost] = useState<HTMLElement | null>(null);
  // Once: while the player signs out, a later render would connect without a token.
  const [channel] = useState(() => getSocket(readSessionToken()));

  useEffect(
    () =>
      listenToSnapshots(
        channel,
        { gameSlug: 'laser_runner', matchId, roomId },
        {
          // Uses the same LiveRun again, so the scene keeps its reference.
          onStart: () => run.restart(),
          onSnapshot(snapshot) {
            // A snapshot that the run does not take must change neither the server time nor the
            // counts below.
            if (!run.take(snapshot)) return;
            recordServerTime(snapshot.serverTime);
            setRunning(run.data.players.filter(({ alive }) => alive).length);
            // Compared with false on purpose: a watcher has no own runner, and undefined must not
            // count as out.
            setOut(run.own?.alive === false);
          },
        },
      ),
    [channel, matchId, roomId, run],
  );

  const act = (action: RunnerAction['action']) => {
    // Read once, so that the check, the local action and the message all carry the same moment.
    const at = clock.now();
    // Without a connection the action is dropped, not queued; otherwise the runner would move here
    // while the server knew nothing of it.
    if (!channel.connected || status !== 'playing' || !run.canAct(at)) return;
    const message = inputMessage({ matchId, roomId }, { runnerAction: { action, at } });
    setHasActed(true);
    // The local action carries the message's seq, so both sides name the same input.
    run.act({ action, at, seq: message.seq });
    channel.emit(socketEvents.gameInput, message);
  };
  useWrittenMessages(props.floatingMessages);
  // Gestures or keys handled by the hook end in the same act as the button below, so its checks
  // hold for both.
  const controls = useRunnerControls(inputEnabled, act);

  // The Canvas is keyed by antialias because a WebGL context cannot change that setting after its
  // creation: another value mounts a new Canvas, while dpr alone is just a new prop.
  const { antialias, dpr } = useMemo(() => getGraphicsProfile(quality), [quality]);
  const text = describe(state, currentUserId, isOut);
  // Governs the hint and the prone button: both need enabled input, a match in play and an own
  // runner who is still in.
  const isRunning = inputEnabled && status === 'playing' && run.own !== undefined && !isOut;
  return (
    <div
      className="laser-runner-board relative size-full touch-none select-none overflow-hidden bg-[#070b1d]"
      {...controls}
    >
      {labelHost && (
        <Canvas
          key={String(antialias)}
          dpr={dpr}
          gl={{ antialias, powerPreference: 'high-performance' }}
          camera={{ fov: 61, near: 0.08, far: 135 }}
        >
          <Suspense fallback={null}>
            <LaserRunnerScene
              run={run}
              clock={clock}
              players={players}
              nameByPlayerId={nameByPlayerId}
              userId={currentUserId}
              isOver={status === 'finished'}
              isPaused={props.paused}
              quality={quality}
              labelHost={labelHost}
            />
          </Suspense>
        </Canvas>
      )}
      <div ref={setLabelHost} className="pointer-events-none absolute inset-0 overflow-hidden" />
      <div
        dir="rtl"
        className="pointer-events-none absolute inset-x-0 z-1 top-[calc(env(safe-area-inset-top,0px)+3.5rem)] flex flex-col items-center gap-1.5 text-center font-bold text-white"
      >
        <p role="status" className="rounded-full bg-night/75 px-4 py-1 text-sm leading-5">
          {persianNumber.format(running)} دونده در مسابقه
        </p>
        {isRunning && !hasActed && (
          <p className="rounded-2xl bg-night/75 px-3 py-1 text-xs leading-5 text-gold">
            به لیزرها نخور؛ <span className="block">آخرین نفر برنده است</span>
          </p>
        )}
      </div>
      <div
        dir="rtl"
        className="pointer-events-none absolute inset-x-3 bottom-[calc(4.5rem+max(0.75rem,env(safe-area-inset-bottom)))] flex items-end justify-between text-white"
      >
        {text && (
          <p
            role="status"
            className={`mx-auto rounded-2xl bg-night/75 px-5 py-2 text-center ${
              status === 'finished' ? 'font-display text-3xl' : 'text-sm leading-6 font-bold'
            } ${state.matchWinnerUserId && state.matchWinnerUserId === currentUserId ? 'text-gold' : ''}`}
          >
            {text}
          </p>
        )}
        {!text && run.own && (
          // Leaves the middle to the runner.
          <p className="max-w-[calc(50%-4rem)] rounded-2xl bg-night/75 px-2 py-1.5 text-balance text-center text-xs leading-5 font-bold">
            چپ و راست برای جابه‌جایی<span className="sr-only"> · </span>
            <span className="block">بالا برای پرش</span>
            <span className="sr-only"> · </span>
            <span className="block">پایین برای اسلاید</span>
          </p>
        )}
        {isRunning && (
          <ActionButton text="درازکش" className="pointer-events-auto shrink-0" onPress={() => act('prone')} />
        )}
      </div>
    </div>
  );
}
