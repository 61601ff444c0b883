import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { TestProject } from 'vitest/node';
import type { GalleryServer } from './galleryServer.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** Answers with the address of the gallery that all test files of a run share. */
    galleryDesk: string;
  }
}

/** Vitest's global setup: the first test file that asks for the gallery has it built. */
export default async function shareGallery(project: TestProject) {
  let gallery: Promise<GalleryServer> | null = null;
  const start = async () => (await import('./galleryServer.ts')).GalleryServer.start();
  const close = async () => {
    const opened = await gallery?.catch(() => null);
    gallery = null;
    await opened?.close();
  };
  const desk = createServer(async (_, response) => {
    gallery ??= start();
    try {
      response.end((await gallery).address);
    } catch (error) {
      response.writeHead(500).end(String(error));
    }
  });
  await once(desk.listen(0, '127.0.0.1'), 'listening');
  project.provide('galleryDesk', `http://127.0.0.1:${(desk.address() as AddressInfo).port}`);
  // In watch mode its sources may have changed.
  project.onTestsRerun(close);
  return async () => {
    desk.close();
    await close();
  };
}
