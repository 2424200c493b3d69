import type { UpdateStatus } from '../../domain/records/host.ts';
import { compareVersions } from '../../domain/versions.ts';
import { type Release, downloadInstaller, readFeed } from './release-feed.ts';
import { runInstaller } from './run-installer.ts';
import { classifyUpdateError, errorMessage } from './update-error.ts';

const FIRST_CHECK_DELAY_MS = 10_000;
const CHECK_INTERVAL_MS = 30 * 60_000;

export interface UpdateOptions {
  /** Where the maker publishes releases. Without it nothing is looked for. */
  feedUrl?: string;
  currentVersion: string;
  /** A build made for one client gets its updates from its maker by hand. */
  clientCode?: string;
  platform?: NodeJS.Platform;
  arch?: string;
  /** For the downloaded installer. */
  folder: string;
  log: (line: string) => void;
  onStatus: (status: UpdateStatus) => void;
  /** Installers don't replace a folder from which a process still runs. */
  beforeInstall: () => Promise<void>;
  /** The application goes on: what `beforeInstall` ended is needed again. */
  onInstallFailed: () => void;
  quit: () => void;
}

export const shouldEnableUpdateChecker = ({
  clientCode,
  platform,
}: Pick<UpdateOptions, 'clientCode' | 'platform'>): boolean => !clientCode && platform === 'win32';

/** Looks for newer releases. Downloads and installs only what the user asks for. */
export function createUpdateChecker(options: UpdateOptions) {
  const { feedUrl, folder, log, platform = process.platform, arch = process.arch } = options;
  const isSupported = Boolean(feedUrl) && shouldEnableUpdateChecker({ ...options, platform });
  if (!feedUrl || !isSupported) return { isUpdateSupported: () => false };

  let lastStatus: UpdateStatus | null = null;
  let release: Release | undefined;
  let downloaded: { version: string; file: string } | undefined;
  let checking: Promise<void> | undefined;
  let downloading: Promise<void> | undefined;
  /** The next outcome of a check answers the user. */
  let isAsked = false;

  function push(status: UpdateStatus): void {
    lastStatus = status;
    options.onStatus(status);
  }

  function fail(error: unknown, manual: boolean): void {
    const message = errorMessage(error);
    log(`Update check error: ${message}`);
    push({ state: 'error', message, reason: classifyUpdateError(message), manual });
    // Screens that are loaded again still have to find what waits to be installed.
    if (downloaded) push({ state: 'downloaded', version: downloaded.version });
  }

  const check = () => (checking ??= lookForRelease().finally(() => (checking = undefined)));

  async function lookForRelease(): Promise<void> {
    try {
      release = await readFeed(feedUrl!, arch === 'ia32' ? 'latest-x86.yml' : 'latest.yml');
      announce(release);
    } catch (error) {
      fail(error, isAsked);
    } finally {
      isAsked = false;
    }
  }

  function announce({ version, releaseNotes }: Release): void {
    if (version === downloaded?.version) {
      log(`Update ${version} already downloaded — re-asserting ready-to-install`);
      push({ state: 'downloaded', version });
    } else if (compareVersions(version, options.currentVersion) > 0) {
      log(`Update available: ${version}`);
      push({ state: 'available', version, releaseNotes });
    } else if (isAsked) {
      log('Manual update check: already up to date');
      push({ state: 'up-to-date', version });
    }
  }

  async function download(): Promise<void> {
    let shown = -1;
    const showProgress = (percent: number) => {
      if (percent !== shown) push({ state: 'downloading', percent });
      shown = percent;
    };
    try {
      if (!release) throw new Error('No update has been announced.');
      const { version } = release;
      showProgress(0);
      const file = await downloadInstaller(release, folder, showProgress);
      downloaded = { version, file };
      clearInterval(timer);
      log(`Update downloaded: ${version}`);
      push({ state: 'downloaded', version });
    } catch (error) {
      fail(error, false);
      throw error;
    }
  }

  setTimeout(check, FIRST_CHECK_DELAY_MS).unref();
  const timer = setInterval(check, CHECK_INTERVAL_MS).unref();

  return {
    isUpdateSupported: () => true,
    getUpdateStatus: () => lastStatus,

    checkForUpdate(): Promise<void> {
      isAsked = true;
      return check();
    },

    /** Once for each run: the downloaded release is installed before a later one is fetched. */
    async downloadUpdate(): Promise<void> {
      if (!downloaded) return (downloading ??= download().finally(() => (downloading = undefined)));
      const { version } = downloaded;
      log(`Download requested but ${version} is already downloaded — ignoring`);
      push({ state: 'downloaded', version });
    },

    /** Without a completed download there is nothing to stop the backend for. */
    async installUpdate(): Promise<void> {
      if (!downloaded) return;
      await options
        .beforeInstall()
        .catch(error =>
          log(`[updater][warn] could not shut the backend down before installing: ${errorMessage(error)}`),
        );
      try {
        await runInstaller(downloaded.file);
      } catch (error) {
        fail(error, true);
        return options.onInstallFailed();
      }
      options.quit();
    },
  };
}
