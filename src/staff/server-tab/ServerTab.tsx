/*
 * Stacks the cards of the server tab in one scrolling column and hands the measured figures to
 * those that need them. The cards for closure, announcement, release and daily limit take no
 * metrics, so they appear even when the server's figures cannot be loaded. The others get their
 * data from a single useServerMetrics call.
 */
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { CapacityCard } from './capacity/CapacityCard.tsx';
import { MonitoringSection } from './metrics/MonitoringSection.tsx';
import { OpsChecksCard } from './metrics/OpsChecksCard.tsx';
import { useServerMetrics } from './metrics/useServerMetrics.ts';
import { AnnouncementCard } from './settings/AnnouncementCard.tsx';
import { AppClosureCard } from './settings/AppClosureCard.tsx';
import { DailyGameLimitCard } from './settings/DailyGameLimitCard.tsx';
import { ReleaseCard } from './settings/ReleaseCard.tsx';
import { ServerTestCard } from './test/ServerTestCard.tsx';

/** Who may enter the app, what users see when they do, and how the server is. */
export function ServerTab() {
  // The error has two places: once metrics are held it goes to the monitoring section beside the
  // figures, and without metrics it stands alone after the first load.
  const { error, hardware, isFirstLoad, isRefreshing, metrics, refreshServerMetrics } = useServerMetrics();
  return (
    <div className="-mx-2 -mb-2 flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain px-2 pb-2">
      <AppClosureCard />
      <AnnouncementCard />
      <ReleaseCard />
      <DailyGameLimitCard />
      {metrics && <OpsChecksCard metrics={metrics} />}
      <ServerTestCard downloadHostPublicBaseUrl={metrics?.ops?.downloadHostPublicBaseUrl} />
      {metrics && hardware && <CapacityCard metrics={hardware} />}
      {metrics && (
        <MonitoringSection
          metrics={metrics}
          isRefreshing={isRefreshing}
          error={error}
          refreshServerMetrics={refreshServerMetrics}
        />
      )}
      {!metrics && isFirstLoad && <ListNotice text="در حال دریافت وضعیت سرور..." />}
      {!metrics && !isFirstLoad && error && <ErrorNotice text={error} />}
    </div>
  );
}
