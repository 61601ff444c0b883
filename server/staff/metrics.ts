import { readdir, stat, statfs } from 'node:fs/promises';
import os from 'node:os';
import { join } from 'node:path';
import type { FastifyRequest } from 'fastify';
import type { FtpUsage, SystemMetrics } from '#rules/records/staffServer.ts';
import type { ServerContext } from '../context.ts';
import { downloadBase } from '../files/downloadHost.ts';
import { checkOperation } from './opsChecks.ts';

/** As "free" counts: memory that the system can give to programs at once is not used. */
function measureMemory() {
  const totalBytes = os.totalmem();
  const usedBytes = totalBytes - os.freemem();
  return { totalBytes, usedBytes, usedPercent: (100 * usedBytes) / totalBytes };
}

/** As "df" counts: blocks that are kept for the system are neither used nor available. */
async function measureDisk(path: string): Promise<SystemMetrics['disk']> {
  const disk = await statfs(path).catch(() => null);
  if (!disk?.blocks) return undefined;
  const used = disk.blocks - disk.bfree;
  return {
    path,
    totalBytes: disk.blocks * disk.bsize,
    usedBytes: used * disk.bsize,
    usedPercent: (100 * used) / Math.max(1, used + disk.bavail),
  };
}

async function folderBytes(folder: string): Promise<number> {
  const entries = await readdir(folder, { withFileTypes: true });
  let total = 0;
  // One file after the other, so that requests are still answered meanwhile.
  for (const entry of entries) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) total += await folderBytes(path);
    // A file may be deleted while the folder is read.
    else if (entry.isFile())
      total += await stat(path).then(
        ({ size }) => size,
        () => 0,
      );
  }
  return total;
}

/** The upload host is a folder of this machine and has no quota. */
async function measureUploads(folder: string): Promise<FtpUsage> {
  const path = 'Nuvaro';
  try {
    return { available: true, usedBytes: await folderBytes(folder), path };
  } catch (error) {
    const isEmpty = error instanceof Error && 'code' in error && error.code === 'ENOENT';
    if (isEmpty) return { available: true, usedBytes: 0, path };
    return { available: false, usedBytes: 0, path, error: 'پوشهٔ فایل‌های آپلودشده خوانده نشد.' };
  }
}

export async function measureServer(
  context: ServerContext,
  cpuUsagePercent: () => number,
  request: FastifyRequest,
  includeUploads: boolean,
): Promise<SystemMetrics> {
  const { now, options, uploads } = context;
  const [disk, ftp] = await Promise.all([
    measureDisk(options.dataFolder),
    includeUploads ? measureUploads(uploads.folder) : undefined,
  ]);
  const memory = measureMemory();
  const processors = os.cpus();
  const { heapTotal, heapUsed, rss } = process.memoryUsage();
  return {
    cpuUsagePercent: cpuUsagePercent(),
    cpuCount: processors.length,
    memory,
    disk,
    ftp,
    hostname: os.hostname(),
    platform: process.platform,
    arch: process.arch,
    cpuModel: processors[0]?.model.trim() ?? '',
    nodeVersion: process.version,
    uptimeSeconds: os.uptime(),
    processUptimeSeconds: process.uptime(),
    loadAverage: os.loadavg(),
    processMemory: { rssBytes: rss, heapUsedBytes: heapUsed, heapTotalBytes: heapTotal },
    timestamp: new Date(now()).toISOString(),
    ops: {
      nodeEnv: process.env.NODE_ENV ?? 'development',
      host: options.host,
      port: request.socket.localPort ?? options.port,
      pid: process.pid,
      cwd: process.cwd(),
      downloadHostPublicBaseUrl: downloadBase(request),
      downloadHostFtpHost: 'localhost',
      checks: await checkOperation(context, { memory, disk }),
    },
  };
}
