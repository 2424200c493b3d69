import { isAbsolute } from 'node:path';
import { openDevices } from './devices.ts';
import type { Display } from './display.ts';
import { appendHostLog } from './host-log.ts';
import { localFolders, pageSource } from './pages.ts';
import { type AppWindow, LISTEN, type Page } from './runtime/app-window.ts';
import { startBrowser } from './runtime/browser.ts';
import { LOCAL_ORIGIN } from './runtime/local-pages.ts';
import { openExternal, openFolder, pickFolder } from './runtime/system.ts';
import { laterPhase, type StartupPhase } from './supervision/startup-phase.ts';
import type { Message } from './texts.ts';
import { type UpdateOptions, createUpdateChecker } from './updates/update-checker.ts';

/** What the loading view shows. */
interface LoadingStatus {
  phase: StartupPhase;
  kind?: 'notice' | 'fault';
  message?: Message;
}

export interface DesktopOptions {
  browser: string;
  profile: string;
  webDir: string;
  dataDir: string;
  version: string;
  /** Without them no update is looked for. */
  updates?: Pick<UpdateOptions, 'clientCode' | 'beforeInstall' | 'onInstallFailed'>;
  quit: () => void;
}

/** The start and the screens in windows of their own. The first window shows the start and becomes the main window. */
export async function openDesktop(options: DesktopOptions): Promise<Display> {
  const { webDir, dataDir, version, quit } = options;
  const browser = await startBrowser({
    program: options.browser,
    profile: options.profile,
    folders: localFolders(webDir),
  });
  void browser.closed.then(quit);

  let status: LoadingStatus = { phase: 'server' };
  let goOn = () => {};
  let mainWindow: AppWindow | undefined;
  let shownUrl: string | undefined;

  const devices = await openDevices({
    browser,
    program: options.browser,
    profile: options.profile,
    mainWindow: () => mainWindow,
    dataDir,
  });
  const updates =
    options.updates &&
    createUpdateChecker({
      ...options.updates,
      feedUrl: process.env.SARVO_UPDATE_FEED_URL,
      currentVersion: version,
      folder: `${options.profile}-updates`,
      log: appendHostLog,
      onStatus: status => mainWindow?.push('sarvo.onUpdateStatus', status),
      quit,
    });

  const everyWindow = { sarvoWindow: { quit, openExternal } };
  const loadingPage: Page = {
    url: `${LOCAL_ORIGIN}/_host/loading.html`,
    objects: {
      ...everyWindow,
      sarvoLoading: {
        getStatus: () => status,
        goOn: () => goOn(),
        quit,
        async openLogs() {
          const { ok } = await openFolder(dataDir);
          if (!ok) show({ message: [`The logs are in ${dataDir}`, `السجلات في ${dataDir}`] });
        },
      },
    },
    script: pageSource('every-window.js'),
  };

  let loadingWindow: AppWindow | undefined = await browser.openWindow(loadingPage, 'maximized');
  void loadingWindow.closed.then(quit);

  function show(change: Partial<LoadingStatus>): void {
    status = { ...status, ...change };
    void loadingWindow?.run(`showStatus(${JSON.stringify(status)})`);
  }

  async function selectBackupFolder(): Promise<string | null> {
    const picked = await pickFolder();
    if (picked !== undefined) return picked;
    const typed = await mainWindow?.run(`prompt('مسار المجلد · Path of the folder')`);
    return typeof typed === 'string' && isAbsolute(typed.trim()) ? typed.trim() : null;
  }

  const screensPage = (apiBaseUrl: string): Page => ({
    url: process.env.SARVO_DEV_SERVER_URL || `${LOCAL_ORIGIN}/`,
    objects: {
      ...everyWindow,
      sarvo: {
        apiBaseUrl,
        appVersion: version,
        mode: 'full',
        signalPainted: () => void mainWindow?.run(`document.querySelector('sarvo-cover')?.remove()`),
        isFullScreen: () => mainWindow?.isFullScreen(),
        toggleFullScreen: () => mainWindow?.toggleFullScreen(),
        selectBackupFolder,
        openBackupFolder: openFolder,
        ...devices.printing,
        ...devices.scale,
        ...updates,
        onUpdateStatus: LISTEN,
      },
    },
    script: `${pageSource('every-window.js')}\n{ const loadingView = ${JSON.stringify(pageSource('loading.html'))};\n${pageSource('cover.js')} }`,
  });

  return {
    showPhase: phase => show({ phase: laterPhase(status.phase, phase) }),
    async showNotice(message) {
      await new Promise<void>(resolve => {
        goOn = resolve;
        show({ kind: 'notice', message });
      });
      show({ kind: undefined, message: undefined });
    },
    async showFault(message) {
      show({ kind: 'fault', message });
      if (loadingWindow) return;
      // The screens stay open beside it: sales can still be made and are kept until the backend is back.
      loadingWindow = await browser.openWindow(loadingPage, 'normal');
      void loadingWindow.closed.then(() => (loadingWindow = undefined));
    },
    showScreens(baseUrl, dataReplacedAt = 0) {
      if (!mainWindow) {
        mainWindow = loadingWindow;
        loadingWindow = undefined;
      }
      if (shownUrl !== baseUrl) void mainWindow?.load(screensPage(baseUrl));
      else if (mainWindow!.loadedAt < dataReplacedAt) mainWindow!.reload();
      shownUrl = baseUrl;
    },
    bringForward: () => void (mainWindow ?? loadingWindow)?.bringToFront(),
    close: async () => void (await Promise.all([browser.close(), devices.close()])),
  };
}
