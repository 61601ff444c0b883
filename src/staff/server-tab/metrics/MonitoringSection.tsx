/*
 * Shows the server's current load as bars and its fixed details as two lists, with a button to
 * measure again. The parent passes in the metrics, so this section holds no state and does not
 * fetch by itself. An error is drawn above the figures without hiding them, so the last good
 * sample stays readable. Disk and FTP figures may be absent, and each then gets a text in place of
 * its bar.
 */
import type { SystemMetrics } from '#rules/records/staffServer.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ErrorNotice } from '../../lists/ListNotice.tsx';
import { InfoRow } from './InfoRow.tsx';
import { formatBytes, formatSampleTime, formatUptime } from './metricTexts.ts';
import { FtpUsageInfo, MissingUsage, UsageBar } from './UsageBar.tsx';
import type { ServerMetrics } from './useServerMetrics.ts';

/**
 * Used before total, each with its own unit, as for memory, disk and heap.
 */
const share = (used: number, total: number) => `${formatBytes(used)} / ${formatBytes(total)}`;

const infoCard = 'rounded-2xl bg-white px-3.5 pt-3.5 pb-1.5';

/**
 * These three are passed on from useServerMetrics, and picking them from its type keeps the two in
 * step.
 */
interface MonitoringSectionProps
  extends Pick<ServerMetrics, 'isRefreshing' | 'error' | 'refreshServerMetrics'> {
  /**
   * Not nullable here: the server tab draws this section only once a sample has arrived.
   */
  metrics: SystemMetrics;
}

/**
 * The 30 seconds named in the header is plain text, so it has to be changed by hand if the polling
 * interval changes. While a refresh runs, the button is disabled and a second click starts
 * nothing.
 */
export function MonitoringSection({
  metrics,
  isRefreshing,
  error,
  refreshServerMetrics,
}: MonitoringSectionProps) {
  const { cpuCount, cpuUsagePercent, disk, ftp, memory, processMemory } = metrics;
  return (
    <section aria-label="مانیتورینگ سرور" className="flex shrink-0 flex-col gap-2">
      <header className="flex items-center justify-between gap-3 px-1 pt-2">
        <div>
          <h2 className="text-base font-extrabold">مانیتورینگ سرور</h2>
          <p className="text-xs leading-5 text-ink/70">
            به‌روزرسانی خودکار هر ۳۰ ثانیه{isRefreshing && ' · در حال بروزرسانی...'}
          </p>
        </div>
        <Button3D
          text={isRefreshing ? '...' : 'بروزرسانی'}
          height="34px"
          className="shrink-0"
          disabled={isRefreshing}
          onClick={refreshServerMetrics}
        />
      </header>
      {error && <ErrorNotice text={error} />}
      <div className="grid grid-cols-1 gap-2 sm:grid-cols-2">
        <UsageBar label="CPU" percent={cpuUsagePercent} detail={`${cpuCount} هسته`} />
        <UsageBar
          label="رم (سیستم)"
          percent={memory.usedPercent}
          detail={share(memory.usedBytes, memory.totalBytes)}
        />
        {disk ? (
          <UsageBar label="دیسک" percent={disk.usedPercent} detail={share(disk.usedBytes, disk.totalBytes)} />
        ) : (
          <MissingUsage label="دیسک" text="اطلاعات دیسک در دسترس نیست" />
        )}
        <DownloadHostUsage ftp={ftp} />
      </div>
      <div className="grid grid-cols-1 gap-2 sm:grid-cols-2">
        <div className={infoCard}>
          <h3 className="text-sm font-extrabold">اطلاعات سرور</h3>
          <dl>
            <InfoRow label="Hostname" value={metrics.hostname} />
            <InfoRow label="پلتفرم" value={metrics.platform} />
            <InfoRow label="معماری" value={metrics.arch} />
            <InfoRow label="مدل CPU" value={metrics.cpuModel} />
            <InfoRow label="Node.js" value={metrics.nodeVersion} />
            {disk && <InfoRow label="مسیر دیسک" value={disk.path} />}
            {ftp && <InfoRow label="مسیر FTP" value={ftp.path} />}
          </dl>
        </div>
        <div className={infoCard}>
          <h3 className="text-sm font-extrabold">آپتایم و حافظه پروسس</h3>
          <dl>
            <InfoRow label="آپتایم سیستم" value={formatUptime(metrics.uptimeSeconds)} />
            <InfoRow label="آپتایم پروسس" value={formatUptime(metrics.processUptimeSeconds)} />
            <InfoRow
              label="Load Average"
              value={metrics.loadAverage.map((load) => load.toFixed(2)).join(' / ')}
            />
            <InfoRow label="RSS" value={formatBytes(processMemory.rssBytes)} />
            <InfoRow label="Heap" value={share(processMemory.heapUsedBytes, processMemory.heapTotalBytes)} />
            <InfoRow label="آخرین بروزرسانی" value={formatSampleTime(metrics.timestamp)} />
          </dl>
        </div>
      </div>
    </section>
  );
}

/**
 * Chooses between three views of the download host: a notice when it is unavailable, the used size
 * alone when the quota is unknown, and a full bar otherwise.
 */
function DownloadHostUsage({ ftp }: Pick<SystemMetrics, 'ftp'>) {
  const label = 'FTP دانلودی';
  // Covers both a missing ftp record and one marked unavailable. The || also replaces an empty
  // error text with the general message.
  if (!ftp?.available) return <MissingUsage label={label} text={ftp?.error || 'اطلاعات FTP در دسترس نیست'} />;
  const { path, totalBytes, usedBytes, usedPercent } = ftp;
  // Testing the type rather than truthiness lets zero through, so a host with 0 percent used still
  // gets a bar. Both numbers are needed, since the bar shows the percentage and the total.
  if (typeof usedPercent !== 'number' || typeof totalBytes !== 'number') {
    return <FtpUsageInfo label={label} usedLabel={formatBytes(usedBytes)} path={path} />;
  }
  return <UsageBar label={label} percent={usedPercent} detail={share(usedBytes, totalBytes)} />;
}
