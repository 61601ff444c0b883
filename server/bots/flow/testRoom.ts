/*
 * Plays a flow document through in a lobby without real waiting. `draw` turns a short list of
 * steps into a document; `openTestRoom` stores it, creates the room and hands out the functions
 * with which a test brings in bots, speaks and reads their answers. Rooms and messages go through
 * a copy of the server context whose alarms and time come from the test clock, so a waiting alarm
 * fires only inside `pass`. The store stays that of the server, so rooms opened on one server
 * share the document.
 */
import { createFlowNode, defaultNodeData, emptyFlow } from '#rules/bot-flow/nodes.ts';
import type { BotFlow, FlowNodeData, FlowNodeKind } from '#rules/records/botFlow.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { Alarms } from '../../alarms.ts';
import type { ServerContext } from '../../context.ts';
import { createUser } from '../../players/account.ts';
import { createRoom, joinRoom } from '../../rooms/entry.ts';
import { postRoomMessage } from '../../rooms/roomChat.ts';
import type { User } from '../../store/accounts.ts';
import type { Room } from '../../store/rooms.ts';
import { answerInRoom } from '../chatReplies.ts';

/** Alarms that run only when the test lets time pass. */
function createTestClock() {
  let time = Date.now();
  const alarms = new Map<string, { at: number; callback: () => void | Promise<void> }>();
  const clock: Alarms = {
    clear: (name) => void alarms.delete(name),
    set: (name, at, callback) => void alarms.set(name, { at, callback }),
    repeat: () => {},
    runNow: (_name, callback) => void callback(),
    close: () => alarms.clear(),
  };
  return {
    alarms: clock,
    now: () => time,
    waiting: () => alarms.size,
    async pass(seconds: number) {
      const end = time + seconds * 1000;
      // Picks the earliest alarm anew each round, because a callback may set further ones: with a
      // loop of 10 seconds, `pass(25)` runs it at 10 and 20 and leaves the one for 30 waiting.
      for (;;) {
        const [next] = [...alarms].filter(([, { at }]) => at <= end).sort(([, a], [, b]) => a.at - b.at);
        if (!next) break;
        const [name, { at, callback }] = next;
        // Removed before the call, since a callback may set an alarm of the same name, which a
        // later delete would lose.
        alarms.delete(name);
        // Callbacks see the moment they were due; an overdue alarm does not turn the time back.
        time = Math.max(time, at);
        await callback();
      }
      time = end;
    },
  };
}

type Step = { [Kind in FlowNodeKind]: [type: Kind, data?: Partial<FlowNodeData[Kind]>] }[FlowNodeKind];

/** Nodes "0", "1", "2" and so on, each behind the other; `edges` adds more: "1 yes 2". */
export function draw(steps: Step[], edges?: string[]): BotFlow {
  const nodes = steps.map(([type, data], index) => ({
    ...createFlowNode(type, String(index), { x: 0, y: 0 }),
    data: { ...defaultNodeData(type), replyOncePerChat: false, ...data },
  })) as BotFlow['nodes'];
  // Three steps give "0 out 1" and "1 out 2". This chain applies only without `edges`; a given
  // list has to name every connection itself.
  const chain = steps.slice(1).map((_, index) => `${index} out ${index + 1}`);
  return {
    ...emptyFlow,
    nodes,
    edges: (edges ?? chain).map((edge) => {
      const [source = '', sourceHandle, target = ''] = edge.split(' ');
      return { id: edge, source, sourceHandle, target } as BotFlow['edges'][number];
    }),
  };
}

/** A lobby with a person who owns it. Only `pass` lets time go by. */
export function openTestRoom(server: ServerContext, flow: BotFlow, slug = 'ludo') {
  const { store } = server;
  const clock = createTestClock();
  // People count as connected without a socket, bots do not.
  const isConnected = (id: UserId) => !store.users.get(id)?.bot;
  const context: ServerContext = {
    ...server,
    alarms: clock.alarms,
    now: clock.now,
    presence: { ...server.presence, isConnected },
  };
  store.botFlows.put({ id: 'current', flow });
  const addPerson = (fullName: string) =>
    createUser(store, clock.now(), { fullName, subscriptionUntil: '2100-01-01T00:00:00.000Z' });
  const person = addPerson('نیما');
  const { id } = createRoom(context, person, store.games.first('slug', slug)?.id ?? '');
  const read = (): Readonly<Room> => {
    const room = store.rooms.get(id);
    if (!room) throw new Error('The room is closed.');
    return room;
  };
  const findBot = (realName: string): Readonly<User> => {
    const bot = store.users.find('role', 'bot').find((user) => user.bot?.realName === realName);
    if (!bot) throw new Error(`No bot ${realName}`);
    return bot;
  };
  return {
    clock,
    context,
    person,
    read,
    pass: clock.pass,
    change: (patch: Partial<Room>) => store.rooms.put({ ...read(), ...patch }),
    join(realName: string) {
      const bot = findBot(realName);
      joinRoom(context, bot, id);
      return bot;
    },
    enter(fullName: string) {
      const guest = addPerson(fullName);
      joinRoom(context, guest, id);
      return guest;
    },
    async hear(text: string, author: Readonly<User> = person) {
      answerInRoom(context, postRoomMessage(context, read(), author, text));
      // Runs what is due at this very moment, such as the alarm by which `begin` starts a run;
      // nodes behind a longer pause need `pass`.
      await clock.pass(0);
    },
    /** What bots have said, in order. */
    said: () =>
      store.roomMessages
        .find('room', id)
        .filter(({ userUuid }) => store.users.get(userUuid)?.bot)
        .map(({ message }) => message),
  };
}

export type TestRoom = ReturnType<typeof openTestRoom>;
