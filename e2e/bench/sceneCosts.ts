/*
 * Counts what a page draws with WebGL and works out the cost of a typical frame. `countSceneCosts`
 * has to run in the page before its scripts: it replaces WebGL and animation frame functions with
 * ones that count first and then do the original work. The counts gather in `window.sceneCosts`,
 * the only link between the page and the test process. `measureScene` reads them there, then has
 * most drawing emptied to time the scripts alone. It depends on the page drawing frames all the
 * while.
 */
import type { Page } from 'playwright-core';

/**
 * A draw call is counted either as shadow or as the rest, never as both, so the whole frame is the
 * sum of the two.
 */
export interface FrameCosts {
  triangles: number;
  /**
   * An instanced draw is one call, however many instances it has, while its triangles are
   * multiplied by them.
   */
  calls: number;
  shadowTriangles: number;
  shadowCalls: number;
}

export interface TextureCosts {
  /** Bytes of textures with a picture, including mipmaps. */
  pictures: number;
  /** Bytes of textures and buffers that the scene draws into: they depend on the screen's size. */
  targets: number;
}

declare global {
  interface Window {
    sceneCosts: {
      /** Latest frames with draw calls, oldest first. */
      frames: FrameCosts[];
      /** Number of frames with draw calls since the page was opened. */
      frameCount: number;
      /** Sends draw calls without vertices, so that the software renderer has nothing to do. */
      drawsNothing: boolean;
      /**
       * Adds up what is alive when it is called; deleted textures and buffers have left the sums.
       */
      readTextures: () => TextureCosts;
    };
  }
}

/** Runs in the page before any of its scripts, and counts what all its WebGL contexts draw. */
export function countSceneCosts() {
  // About two seconds at 60 frames a second; older frames are dropped.
  const keptFrames = 120;
  // Makes a new object each time, because finished frames are kept in the list and must not change
  // any more.
  const noCosts = () => ({ triangles: 0, calls: 0, shadowTriangles: 0, shadowCalls: 0 });
  const gl = WebGL2RenderingContext;
  const frames: FrameCosts[] = [];
  let frame = noCosts();

  /** Calls `before` with the context and the arguments, which it may change. */
  function watch<Args extends unknown[]>(
    owner: object,
    name: string,
    before: (context: WebGL2RenderingContext, args: Args) => void,
  ) {
    const original = Reflect.get(owner, name);
    // The original gets the same `args` array that `before` has seen, so a changed entry reaches
    // WebGL. A plain function is needed here, since `this` is the context of the call.
    Reflect.set(owner, name, function (this: WebGL2RenderingContext, ...args: Args) {
      before(this, args);
      return original.apply(this, args);
    });
  }

  const pictureBytes = new Map<object, number>();
  const bufferBytes = new Map<object, number>();
  const drawnInto = new Set<object>();
  /** Textures with a depth comparison: only shadow maps have one. */
  const shadowMaps = new WeakSet<object>();
  const shadowFramebuffers = new WeakSet<object>();
  // Where draws go at present; null is the canvas.
  let framebuffer: object | null = null;

  const bindings = new Map<number, number>([
    [gl.TEXTURE_2D, gl.TEXTURE_BINDING_2D],
    [gl.TEXTURE_3D, gl.TEXTURE_BINDING_3D],
    [gl.TEXTURE_2D_ARRAY, gl.TEXTURE_BINDING_2D_ARRAY],
  ]);
  // WebGL calls name a target, not a texture, so the context is asked what is bound there. Targets
  // outside the table, such as the single faces of a cube, are looked up as a cube map.
  const textureAt = (context: WebGL2RenderingContext, target: number): object | null =>
    context.getParameter(bindings.get(target) ?? gl.TEXTURE_BINDING_CUBE_MAP);

  const bytesByFormat = new Map<number, number>([
    [gl.R8, 1],
    [gl.RG8, 2],
    [gl.R16F, 2],
    [gl.DEPTH_COMPONENT16, 2],
    [gl.RGBA16F, 8],
    [gl.RG32F, 8],
    [gl.RGBA32F, 16],
  ]);
  // Formats that are not in the table count as 4 bytes a pixel, which fits RGBA8.
  const pixelBytes = (format: number) => bytesByFormat.get(format) ?? 4;
  const { prototype } = gl;

  for (const name of ['texStorage2D', 'texStorage3D']) {
    watch(
      prototype,
      name,
      (context, [target = 0, levels = 0, format = 0, width = 0, height = 0, depth = 1]: number[]) => {
        const texture = textureAt(context, target);
        if (!texture) return;
        const sides = bindings.has(target) ? 1 : 6;
        const size = width * height * depth * sides * pixelBytes(format);
        // A full chain of mipmaps adds a third: 1024 x 1024 pixels of 4 bytes are 4,194,304 bytes,
        // and about 5,592,405 with mipmaps.
        pictureBytes.set(texture, levels > 1 ? (size * 4) / 3 : size);
      },
    );
  }
  // Covers both forms of the call. The long one has the border, a number, in sixth place; the
  // short one has the picture itself there, and its fourth and fifth arguments are not a size.
  type PictureArguments = [
    target: number,
    level: number,
    format: number,
    width: number,
    height: number,
    border: number | { width: number; height: number } | null,
  ];
  watch(prototype, 'texImage2D', (context, args: PictureArguments) => {
    const [target, level, format, width, height, border] = args;
    const texture = textureAt(context, target);
    if (!texture || level > 0) return;
    const picture = typeof border === 'number' ? { width, height } : border;
    // Each face of a cube sets the size of all six. Setting instead of adding keeps six uploads
    // from counting six times over.
    const sides = bindings.has(target) ? 1 : 6;
    if (picture) pictureBytes.set(texture, picture.width * picture.height * sides * pixelBytes(format));
  });
  watch(
    prototype,
    'compressedTexImage2D',
    (context, args: [number, number, number, number, number, number, ArrayBufferView?]) => {
      const [target, level, , , , , data] = args;
      const texture = textureAt(context, target);
      // Level 0 starts the sum anew and higher levels add to it, so the mipmaps of a compressed
      // texture are counted by their real bytes.
      const before = level > 0 && texture ? (pictureBytes.get(texture) ?? 0) : 0;
      if (texture) pictureBytes.set(texture, before + (data?.byteLength ?? 0));
    },
  );
  watch(prototype, 'deleteTexture', (_, [texture]: [object]) => pictureBytes.delete(texture));
  watch(prototype, 'renderbufferStorage', (context, [, format = 0, width = 0, height = 0]: number[]) => {
    const buffer = context.getParameter(gl.RENDERBUFFER_BINDING);
    if (buffer) bufferBytes.set(buffer, width * height * pixelBytes(format));
  });
  watch(
    prototype,
    'renderbufferStorageMultisample',
    (context, [, samples = 1, format = 0, width = 0, height = 0]: number[]) => {
      const buffer = context.getParameter(gl.RENDERBUFFER_BINDING);
      // Every sample is stored: 1000 x 500 pixels with 4 samples of 4 bytes take 8,000,000 bytes.
      // Zero samples still count as one.
      if (buffer) bufferBytes.set(buffer, Math.max(1, samples) * width * height * pixelBytes(format));
    },
  );
  watch(prototype, 'deleteRenderbuffer', (_, [buffer]: [object]) => bufferBytes.delete(buffer));

  watch(prototype, 'texParameteri', (context, [target, name, value]: [number, number, number]) => {
    const texture = name === gl.TEXTURE_COMPARE_MODE && value !== gl.NONE ? textureAt(context, target) : null;
    if (texture) shadowMaps.add(texture);
  });
  watch(prototype, 'bindFramebuffer', (_, [target, next]: [number, object | null]) => {
    // Binding for reading does not change where draws go, so it is left out.
    if (target !== gl.READ_FRAMEBUFFER) framebuffer = next;
  });
  watch(prototype, 'framebufferTexture2D', (_, [, , , texture]: [number, number, number, object | null]) => {
    if (!texture) return;
    drawnInto.add(texture);
    // The texture must have got its depth comparison before it is attached here; this is what
    // marks the framebuffer as one for shadows.
    if (framebuffer && shadowMaps.has(texture)) shadowFramebuffers.add(framebuffer);
  });

  function countDraw(mode: number, vertices: number, instances = 1) {
    const isStrip = mode === gl.TRIANGLE_STRIP || mode === gl.TRIANGLE_FAN;
    // In a strip or fan each vertex after the second adds a triangle, so 4 vertices make 2; in a
    // list 36 vertices make 12. Lines and points add no triangles but still count as a call.
    const triangles = isStrip ? Math.max(0, vertices - 2) : mode === gl.TRIANGLES ? vertices / 3 : 0;
    const isShadow = framebuffer !== null && shadowFramebuffers.has(framebuffer);
    frame[isShadow ? 'shadowTriangles' : 'triangles'] += triangles * instances;
    frame[isShadow ? 'shadowCalls' : 'calls'] += 1;
  }
  /** Position of the number of vertices and, if there is one, of instances among the arguments. */
  const draws: [name: string, vertices: number, instances?: number][] = [
    ['drawArrays', 2],
    ['drawElements', 1],
    ['drawRangeElements', 3],
    ['drawArraysInstanced', 2, 3],
    ['drawElementsInstanced', 1, 4],
  ];
  for (const [name, vertices, instances] of draws) {
    watch(prototype, name, (_, args: number[]) => {
      countDraw(args[0] ?? 0, args[vertices] ?? 0, instances === undefined ? 1 : args[instances]);
      // Comes after the counting, so the costs stay those of the real scene. The call is still
      // made, and with it the script's work for it.
      if (window.sceneCosts.drawsNothing) args[vertices] = 0;
    });
  }
  const watched = new WeakSet<object>();
  const { getExtension } = prototype;
  // These draw functions belong to the extension object, not to the context's prototype, so they
  // can only be wrapped once a page asks for the extension. `watched` keeps a repeated request
  // from wrapping them twice and doubling the counts.
  Reflect.set(prototype, 'getExtension', function (this: WebGL2RenderingContext, name: string) {
    const extension: object | null = Reflect.apply(getExtension, this, [name]);
    if (name !== 'WEBGL_multi_draw' || !extension || watched.has(extension)) return extension;
    watched.add(extension);
    watch(
      extension,
      'multiDrawElementsWEBGL',
      (_, [mode, counts, from, , , , size]: [number, Int32Array, number, number, object, number, number]) => {
        // Each range counts as a call of its own, so one multi draw with three ranges adds three
        // calls.
        for (const vertices of counts.slice(from, from + size)) countDraw(mode, vertices);
      },
    );
    watch(
      extension,
      'multiDrawArraysWEBGL',
      (_, [mode, , , counts, from, size]: [number, object, number, Int32Array, number, number]) => {
        for (const vertices of counts.slice(from, from + size)) countDraw(mode, vertices);
      },
    );
    return extension;
  });

  let frameTime = 0;
  const request = window.requestAnimationFrame.bind(window);
  window.requestAnimationFrame = (callback) =>
    request((time) => {
      // Callbacks of one frame share the same time, so a new time means that the previous frame is
      // complete. A frame therefore enters the list only when the next one begins. Frames that
      // drew nothing are passed over, so an idle page does not lower the median.
      if (time !== frameTime && frame.calls > 0) {
        frames.push(frame);
        if (frames.length > keptFrames) frames.shift();
        window.sceneCosts.frameCount += 1;
        frame = noCosts();
      }
      frameTime = time;
      callback(time);
    });

  window.sceneCosts = {
    frames,
    frameCount: 0,
    drawsNothing: false,
    readTextures: () => {
      const costs = { pictures: 0, targets: 0 };
      for (const [texture, bytes] of pictureBytes) {
        // A texture that was ever attached to a framebuffer counts as a target, even if it also
        // holds a picture.
        costs[drawnInto.has(texture) ? 'targets' : 'pictures'] += bytes;
      }
      for (const bytes of bufferBytes.values()) costs.targets += bytes;
      return costs;
    },
  };
}

/**
 * Sorts the given array itself, so callers must pass one they no longer need in order. With an
 * even number the upper of the two middle values is taken: 1, 2, 3, 10 give 3. An empty list gives
 * 0.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

async function readScriptSeconds(page: Page, ms: number): Promise<number> {
  const control = await page.context().newCDPSession(page);
  // Time that the page's thread worked, so that other programs on this machine don't count.
  await control.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async () => {
    const { metrics } = await control.send('Performance.getMetrics');
    const seconds = metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN;
    // Frames are read right after the script time, so that both differences below cover nearly the
    // same span.
    return { seconds, frames: await page.evaluate(() => window.sceneCosts.frameCount) };
  };
  const before = await read();
  await page.waitForTimeout(ms);
  const after = await read();
  await control.detach();
  // If scripts worked 0.6 seconds longer while 300 frames were drawn, a frame took 0.002 seconds.
  // A missing metric makes the result NaN instead of a believable zero.
  return (after.seconds - before.seconds) / (after.frames - before.frames);
}

/** Measures a page that was opened with `countSceneCosts` and draws a scene now. */
export async function measureScene(page: Page, ms = 5000) {
  // On a busy machine the first frames take long.
  await page.waitForFunction(() => window.sceneCosts.frameCount > 5, null, { timeout: 60_000 });
  // At 60 frames a second the default 5 seconds bring about 300 frames, so the 120 that are kept
  // no longer include the slow first ones.
  await page.waitForTimeout(ms);
  const { frames, textures } = await page.evaluate(() => ({
    frames: window.sceneCosts.frames,
    textures: window.sceneCosts.readTextures(),
  }));
  await page.evaluate(() => {
    window.sceneCosts.drawsNothing = true;
  });
  // Lets the frames that were already under way pass before the script time is read.
  await page.waitForTimeout(500);
  const scriptMs = (await readScriptSeconds(page, ms)) * 1000;
  await page.evaluate(() => {
    // The page draws as before again, so a caller can go on using it.
    window.sceneCosts.drawsNothing = false;
  });
  // Each cost is judged by itself: the highest number of calls and the highest number of triangles
  // may come from different frames.
  const spread = (key: keyof FrameCosts) => ({
    median: Math.round(median(frames.map((frame) => frame[key]))),
    most: Math.round(Math.max(...frames.map((frame) => frame[key]))),
  });
  const megabytes = (bytes: number) => Number((bytes / 2 ** 20).toFixed(1));
  return {
    frames: frames.length,
    triangles: spread('triangles'),
    calls: spread('calls'),
    shadowTriangles: spread('shadowTriangles'),
    shadowCalls: spread('shadowCalls'),
    textureMegabytes: megabytes(textures.pictures),
    targetMegabytes: megabytes(textures.targets),
    scriptMs: Number(scriptMs.toFixed(2)),
  };
}
