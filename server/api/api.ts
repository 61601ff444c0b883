import type { FastifyInstance, FastifyReply, FastifyRequest, HTTPMethods } from 'fastify';
import type { z } from 'zod';
import { isStaffRole } from '#runtime/rules/sharedRules.ts';
import type { Identity } from '../auth/sessions.ts';
import type { ServerContext } from '../context.ts';
import { requestOrigin, showUploads } from '../files/origin.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { checkInput, Refusal } from '../refusal.ts';

/** The names after a colon in a path such as "/chat/:friendId/messages". */
type ParamName<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | ParamName<`/${Rest}`>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;

export interface Call<Path extends string> {
  param(name: ParamName<Path>): string;
  /** The request's query or body, refused unless it has this shape. */
  query<T>(shape: z.ZodType<T>): T;
  body<T>(shape: z.ZodType<T>): T;
  request: FastifyRequest;
  reply: FastifyReply;
}

/** Becomes the JSON answer: nothing gives {}, null gives null. A handler that sent its own gives `reply`. */
type Answer = object | null | undefined;

interface RouteOptions {
  /** Open to an account in a timeout, although it changes something. */
  duringTimeout?: boolean;
}

type AddRoute<Who> = <Path extends string>(
  method: HTTPMethods,
  path: Path,
  handler: (call: Call<Path> & Who) => Answer | Promise<Answer>,
  options?: RouteOptions,
) => void;

export interface Api {
  /** Open to everybody, signed in or not. */
  anyone: AddRoute<unknown>;
  /** Any signed-in account, also a bot that staff act as. */
  user: AddRoute<Identity>;
  /** Administrators and observers. */
  staff: AddRoute<Identity>;
  admin: AddRoute<Identity>;
}

/** One family of REST calls: a file beside this one and a row in `routes.ts`. */
export type RouteFamily = (api: Api, context: ServerContext) => void;

type Guard = (identity: Identity) => void;

const proofOf = (request: FastifyRequest) => {
  const proof = request.headers['x-pop'];
  return typeof proof === 'string' ? proof : undefined;
};

const tokenOf = (request: FastifyRequest) => /^Bearer (\S+)$/.exec(request.headers.authorization ?? '')?.[1];

/** Paths are relative to the place where `app` is registered. */
export function createApi(app: FastifyInstance, context: ServerContext): Api {
  const { sessions } = context;

  function answer(request: FastifyRequest, reply: FastifyReply, value: Answer) {
    if (value === reply) return reply;
    const json = JSON.stringify(value === undefined ? {} : value);
    return reply.type('application/json; charset=utf-8').send(showUploads(json, requestOrigin(request)));
  }

  function callOf<Path extends string>(
    request: FastifyRequest<{ Params: Record<string, string> }>,
    reply: FastifyReply,
  ): Call<Path> {
    return {
      param: (name) => request.params[name] ?? '',
      query: (shape) => checkInput(shape, request.query),
      body: (shape) => checkInput(shape, request.body),
      request,
      reply,
    };
  }

  function guarded(guard: Guard): AddRoute<Identity> {
    return (method, path, handler, options = {}) => {
      const isReading = method === 'GET';
      app.route<{ Params: Record<string, string> }>({
        method,
        url: path,
        handler: async (request, reply) => {
          const session = await sessions.prove(tokenOf(request), proofOf(request));
          const identity = sessions.identityOf(session);
          guard(identity);
          if (!isReading && !options.duringTimeout) refuseDuringTimeout(identity.user, context.now());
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
    staff: guarded(({ session, user }) => (session.kind === 'player' && isStaffRole(user.role)) || forbid()),
    admin: guarded(({ session, user }) => (session.kind === 'player' && user.role === 'admin') || forbid()),
  };
}
