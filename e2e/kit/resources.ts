/*
 * Counts what a page still holds by wrapping the browser's own methods inside that page.
 * countResources installs the wrappers and keeps their sets and maps in its closure, where each
 * wrapped call adds or removes an entry before or after the real method runs.
 * window.readPageResources turns those collections into numbers, and readResources fetches them
 * from the test's side. The wrappers must be in place before the app's scripts, because whatever
 * was made earlier is in no set.
 */
import type { Page } from 'playwright-core';

/** Resources of a page that have to be released explicitly. */
export interface PageResources {
  /**
   * Only canvases attached to the document count; the context of a detached canvas still shows up
   * in contexts.
   */
  canvases: number;
  /** Graphics contexts that were not released. */
  contexts: number;
  /** Textures, buffers, programs and other objects of the contexts in use. */
  graphics: number;
  /** Event listeners on objects that outlive a page of the app, such as window and document. */
  listeners: number;
  /**
   * Contexts whose state is not "closed", so a suspended one counts too.
   */
  audioContexts: number;
  /** Connections between audio nodes. */
  sounds: number;
  /**
   * Resize observers, each counted once however many elements it watches.
   */
  observers: number;
}

declare global {
  interface Window {
    readPageResources: () => PageResources;
  }
}

/** Runs in the page before any of its scripts and counts from then on. */
export function countResources() {
  // The strong references keep a dropped context from being collected, so its number falls only
  // when the context is lost. A repeated getContext call returns the same object, which the set
  // holds once.
  const contexts = new Set<WebGLRenderingContext | WebGL2RenderingContext>();
  const getContext = HTMLCanvasElement.prototype.getContext;
  HTMLCanvasElement.prototype.getContext = new Proxy(getContext, {
    apply(target, canvas, parameters) {
      const context = Reflect.apply(target, canvas, parameters);
      // A 2D context has no drawArrays and is left out, as is the null of a failed call.
      if (context && 'isContextLost' in context && 'drawArrays' in context) contexts.add(context);
      return context;
    },
  });

  // Only WebGL 2 methods are wrapped below, so objects of a WebGL 1 context are not in this map.
  const graphics = new Map<WebGL2RenderingContext, Set<object>>();
  for (const kind of [
    'Texture',
    'Buffer',
    'Program',
    'Shader',
    'VertexArray',
    'Framebuffer',
    'Renderbuffer',
  ]) {
    const { prototype } = WebGL2RenderingContext;
    Reflect.set(
      prototype,
      `create${kind}`,
      new Proxy(Reflect.get(prototype, `create${kind}`), {
        apply(target, context, parameters) {
          const made: object = Reflect.apply(target, context, parameters);
          const held = graphics.get(context) ?? new Set<object>();
          graphics.set(context, held.add(made));
          return made;
        },
      }),
    );
    Reflect.set(
      prototype,
      `delete${kind}`,
      new Proxy(Reflect.get(prototype, `delete${kind}`), {
        apply(target, context, parameters) {
          // Deleting null or an object that is already gone changes nothing here, just as in
          // WebGL.
          graphics.get(context)?.delete(parameters[0]);
          return Reflect.apply(target, context, parameters);
        },
      }),
    );
  }

  const listeners = new Map<string, unknown>();
  const identities = new WeakMap<object, number>();
  // Numbers start at 1, so the truthiness check in identityOf fails only for an object without a
  // number.
  let lastIdentity = 0;
  const identityOf = (thing: object) => {
    const known = identities.get(thing);
    if (known) return known;
    lastIdentity += 1;
    identities.set(thing, lastIdentity);
    return lastIdentity;
  };
  // Compared anew at each call, since document.body does not exist yet when the wrappers are
  // installed.
  const isLasting = (target: unknown) =>
    target === window ||
    target === document ||
    target === document.body ||
    target === screen.orientation ||
    target === visualViewport ||
    target instanceof MediaQueryList;
  // Follows the browser's rule that target, type, callback and capture identify a listener, while
  // passive and once do not. If window gets number 1 and the callback 2, a resize listener becomes
  // "1,resize,2,false", and adding it again leaves the count as it was.
  const keyOf = (target: object, type: string, listener: object, options: unknown) => {
    const isCapturing =
      options === true || (typeof options === 'object' && options && 'capture' in options && options.capture);
    return [identityOf(target), type, identityOf(listener), Boolean(isCapturing)].join();
  };
  const { addEventListener, removeEventListener } = EventTarget.prototype;
  EventTarget.prototype.addEventListener = function (type, listener, options) {
    // A bare addEventListener(...) in a module calls this function without a receiver, which the
    // browser takes to mean window.
    const target = this ?? window;
    if (listener && isLasting(target)) {
      const key = keyOf(target, type, listener, options);
      listeners.set(key, true);
      if (typeof options === 'object' && options.once) {
        // The browser drops a one-time listener without calling removeEventListener, so a
        // companion with the same options clears the key. It is added by the original method and
        // is not counted itself.
        addEventListener.call(target, type, () => listeners.delete(key), options);
      }
      if (typeof options === 'object') options.signal?.addEventListener('abort', () => listeners.delete(key));
    }
    addEventListener.call(target, type, listener, options);
  };
  EventTarget.prototype.removeEventListener = function (type, listener, options) {
    const target = this ?? window;
    if (listener && isLasting(target)) listeners.delete(keyOf(target, type, listener, options));
    removeEventListener.call(target, type, listener, options);
  };

  const audioContexts = new Set<AudioContext>();
  // The parent class is resolved before the assignment, so it is the browser's own AudioContext.
  // Closing needs no wrapper because the state is looked up at reading time.
  window.AudioContext = class extends AudioContext {
    constructor(options?: AudioContextOptions) {
      super(options);
      audioContexts.add(this);
    }
  };
  // Holds the node that a connection starts from, once, however many destinations it has.
  const connected = new Set<AudioNode>();
  const { connect, disconnect } = AudioNode.prototype;
  AudioNode.prototype.connect = new Proxy(connect, {
    apply(target, node, parameters) {
      connected.add(node);
      return Reflect.apply(target, node, parameters);
    },
  });
  AudioNode.prototype.disconnect = new Proxy(disconnect, {
    apply(target, node, parameters) {
      connected.delete(node);
      return Reflect.apply(target, node, parameters);
    },
  });

  const observers = new Set<ResizeObserver>();
  const { observe, disconnect: stopObserving } = ResizeObserver.prototype;
  ResizeObserver.prototype.observe = function (element, options) {
    observers.add(this);
    observe.call(this, element, options);
  };
  ResizeObserver.prototype.disconnect = function () {
    observers.delete(this);
    stopObserving.call(this);
  };

  // A lost context takes its objects out of the sum as well: one with three textures and two
  // buffers adds 5 to graphics, and 0 once it is lost.
  window.readPageResources = () => ({
    canvases: document.querySelectorAll('canvas').length,
    contexts: [...contexts].filter((context) => !context.isContextLost()).length,
    graphics: [...graphics]
      .filter(([context]) => !context.isContextLost())
      .reduce((sum, [, held]) => sum + held.size, 0),
    listeners: listeners.size,
    audioContexts: [...audioContexts].filter(({ state }) => state !== 'closed').length,
    sounds: connected.size,
    observers: observers.size,
  });
}

/**
 * Rejects if countResources has not run in the page, because the function it calls is then
 * missing.
 */
export const readResources = (page: Page): Promise<PageResources> =>
  page.evaluate(() => window.readPageResources());
