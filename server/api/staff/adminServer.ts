/*
 * Reports to administrators how the server's machine and its outside services are doing. Nothing
 * is kept here but the CPU meter.
 */
import { z } from 'zod';
import { probeDownloadHost } from '../../files/downloadHost.ts';
import { createCpuMeter } from '../../staff/cpuMeter.ts';
import { measureServer } from '../../staff/metrics.ts';
import type { RouteFamily } from '../api.ts';

/** The state of the machine that runs the server, and of the services that it uses. */
export const adminServer: RouteFamily = (api, context) => {
  // Made once at registration, so all requests share one meter.
  const cpu = createCpuMeter(context.alarms);

  api.admin('GET', '/admin/system/metrics', ({ query, request }) => {
    const { includeFtp } = query(z.object({ includeFtp: z.coerce.number().optional() }));
    // FTP is measured unless the query says `0`: leaving it out gives `undefined`, which also
    // counts as yes.
    return measureServer(context, cpu, request, includeFtp !== 0);
  });
  api.admin('GET', '/admin/system/connectivity-probe', ({ reply, request }) => {
    reply.header('Cache-Control', 'no-store');
    return probeDownloadHost(context.options, request);
  });
  api.admin('GET', '/admin/sms/credit', () => context.outside.readSmsCredit());
};
