interface StorageUsage {
  usedPercent: number;
  usedBytes: number;
  totalBytes: number;
}

export interface OpsCheck {
  key: string;
  label: string;
  status: 'ok' | 'warn' | 'bad';
  hint?: string;
  /** Never contains a secret. */
  value: string;
}

export interface OpsReport {
  nodeEnv: string;
  host: string;
  port: number;
  pid: number;
  cwd: string;
  downloadHostPublicBaseUrl: string;
  downloadHostFtpHost: string;
  checks: OpsCheck[];
}

export interface FtpUsage {
  available: boolean;
  usedBytes: number;
  /** Missing when the host reports no quota. */
  totalBytes?: number;
  usedPercent?: number;
  path: string;
  error?: string;
}

export interface SystemMetrics {
  cpuUsagePercent: number;
  cpuCount: number;
  memory: StorageUsage;
  disk?: StorageUsage & { path: string };
  ftp?: FtpUsage;
  hostname: string;
  platform: string;
  arch: string;
  cpuModel: string;
  nodeVersion: string;
  uptimeSeconds: number;
  processUptimeSeconds: number;
  loadAverage: number[];
  processMemory: { rssBytes: number; heapUsedBytes: number; heapTotalBytes: number };
  /** ISO time of the measurement. */
  timestamp: string;
  ops?: OpsReport;
}

export interface ConnectivityProbeResult {
  downloadHost: {
    ok: boolean;
    durationMs: number;
    /** "timeout" when the host did not answer in time. */
    error: string | null;
    statusCode: number | null;
  };
  /** Absolute URL that the client requests itself. */
  clientDownloadHostUrl?: string;
}

export interface MediaEntry {
  name: string;
  relativePath: string;
  type: 'directory' | 'image' | 'video' | 'file';
  size: number;
  modifiedAt: string | null;
  url: string | null;
  /** The picture is used in an account's profile. */
  usedInProfile: boolean;
}

export interface MediaListing {
  path: string;
  root: string;
  publicBaseUrl: string | null;
  entries: MediaEntry[];
}

export interface SmsCredit {
  balanceRials: number;
  credit: number;
  fetchedAt: string;
}
