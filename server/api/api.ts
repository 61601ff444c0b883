import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import type { MethodOf, ParamName, Part, Path, UserIdParam } from '#rules/rest/routes.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { type AllowanceSize, createAllowance } from '../allowance.ts';
import type { Identity } from '../auth/sessions.ts';
import type { ServerContext } from '../context.ts';
import { requestOrigin } from '../files/origin.ts';
import { defaultCallsPerSecond } from '../options.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { checkInput, type Reads, Refusal } from '../refusal.ts';
import { compress } from './compress.ts';
import { createPace } from './pace.ts';
import { writeJson } from './writeJson.ts';

export interface Call<P extends Path, M extends MethodOf<P>> {
  param(name: Extract<ParamName<P>, UserIdParam>): UserId;
  param(name: ParamName<P>): string;
  /** Validates the request's query or body; throws a `Refusal` when it does not match. */
  query<Shape extends z.ZodType>(shape: Shape & Reads<Shape, Part<P, M, 'query'>>): z.output<Shape>;
  body<Shape extends z.ZodType>(shape: Shape & Reads<Shape, Part<P, M, 'body'>>): z.output<Shape>;
  request: FastifyRequest;
  reply: FastifyReply;
}

/** Sent as the JSON response. A handler that has sent its own response returns `reply`. */
type Answer<P extends Path, M extends MethodOf<P>> = Part<P, M, 'answer'> | FastifyReply;

interface RouteOptions {
  /** Allowed for an account in a timeout although it is not a GET: it only reads, or the app calls it by itself. */
  duringTimeout?: boolean;
  /** Limit of the request's body; 1 MB by default. */
  mostBytes?: number;
  /** How often one user may make this call in an hour; for calls that leave a lasting record each time. */
  mostPerHour?: number;
}

/** Methods, paths and the types of query, body and answer come from `rules/rest/`. */
type AddRoute<Who> = <P extends Path, M extends MethodOf<P>>(
  method: M,
  path: P,
  handler: (call: Call<P, M> & Who) => Answer<P, M> | Promise<Answer<P, M>>,
  options?: RouteOptions,
) => void;

export interface Api {
  /** Open to everybody, signed in or not. */
  anyone: AddRoute<unknown>;
  /** Any signed-in account, including a bot that staff act as. */
  user: AddRoute<Identity>;
  /** Administrators and observers. */
  staff: AddRoute<Identity>;
  admin: AddRoute<Identity>;
}

/** One family of REST calls: a file here or in `staff/`, and a row in `families.ts`. */
export type RouteFamily = (api: Api, context: ServerContext) => void;

/** Number of bytes from which a response is compressed. */
const compressedFrom = 50_000;

/** A page that opens makes many calls at once. */
const burstSeconds = 30;

type Guard = (identity: Identity) => void;

const proofOf = (request: FastifyRequest) => {
  const proof = request.headers['x-pop'];
  return typeof proof === 'string' ? proof : undefined;
};

const tokenOf = (request: FastifyRequest) => /^Bearer (\S+)$/.exec(request.headers.authorization ?? '')?.[1];

/** Paths are relative to the prefix of `app`. */
export function createApi(app: FastifyInstance, context: ServerContext): Api {
  const { now, options, sessions } = context;
  const { callsPerSecond = defaultCallsPerSecond } = options;

  /** Returns a function that counts a user's call, or refuses it. */
  function createGate(size: AllowanceSize) {
    const calls = createAllowance(size, now);
    return (userId: UserId) => {
      if (calls.spend(userId)) return;
      throw new Refusal('درخواست‌های شما خیلی زیاد است. کمی صبر کنید.', 429, {
        retryAfter: calls.secondsUntil(userId),
      });
    };
  }

  const pace = createPace();
  const admit = createGate({ burst: callsPerSecond * burstSeconds, perSecond: callsPerSecond });

  async function answer(request: FastifyRequest, reply: FastifyReply, value: unknown) {
    if (value === reply) return reply;
    const json = writeJson(value, requestOrigin(request));
    reply.type('application/json; charset=utf-8');
    const isCompressed =
      json.length > compressedFrom && request.headers['accept-encoding']?.includes('gzip') === true;
    if (!isCompressed) return reply.send(json);
    return reply.header('Content-Encoding', 'gzip').send(await compress(json));
  }

  function callOf<P extends Path, M extends MethodOf<P>>(
    request: FastifyRequest<{ Params: Record<string, string> }>,
    reply: FastifyReply,
  ): Call<P, M> {
    return {
      param: (name) => request.params[name] ?? '',
      query: (shape) => checkInput(shape, request.query),
      body: (shape) => checkInput(shape, request.body),
      request,
      reply,
    };
  }

  /** Players in a timeout may still read; staff may not, as what they read is about others. */
  function guarded(guard: Guard, readsDuringTimeout = true): AddRoute<Identity> {
    return (method, path, handler, options = {}) => {
      const isAllowedDuringTimeout =
        readsDuringTimeout && (method === 'GET' || options.duringTimeout === true);
      const { mostPerHour } = options;
      const count = mostPerHour && createGate({ burst: mostPerHour, perSecond: mostPerHour / 3600 });
      app.route<{ Params: Record<string, string> }>({
        method,
        url: path,
        bodyLimit: options.mostBytes,
        handler: async (request, reply) => {
          const session = await sessions.prove(tokenOf(request), proofOf(request), admit);
          await pace(session.userId);
          const identity = sessions.identityOf(session);
          guard(identity);
          if (!isAllowedDuringTimeout) refuseDuringTimeout(identity.user, context.now());
          if (count) count(identity.user.id);
          return answer(request, reply, await handler({ ...callOf(request, reply), ...identity }));
        },
      });
    };
  }

  const forbid = () => {
    throw new Refusal('Forbidden', 403);
  };

  return {
    anyone(method, path, handler) {
      app.route<{ Params: Record<string, string> }>({
        method,
        url: path,
        handler: async (request, reply) => answer(request, reply, await handler(callOf(request, reply))),
      });
    },
    user: guarded(({ session }) => session.kind === 'companion' && forbid()),
    staff: guarded(
      ({ session, user }) => (session.kind === 'player' && isStaffRole(user.role)) || forbid(),
      false,
    ),
    admin: guarded(
      ({ session, user }) => (session.kind === 'player' && user.role === 'admin') || forbid(),
      false,
    ),
  };
}
