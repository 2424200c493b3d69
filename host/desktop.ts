import { isAbsolute } from 'node:path';
import type { StoredBackup } from '../domain/records/backup.ts';
import { openDevices } from './devices.ts';
import type { Display, LostShopChoice } from './display.ts';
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
  kind?: 'notice' | 'fault' | 'offer';
  message?: Message;
  backups?: readonly StoredBackup[];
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
  let choose: (choice: LostShopChoice) => void = () => {};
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
        choose: (choice: LostShopChoice) => choose(choice),
        async lookElsewhere() {
          const lookIn = await selectFolder(loadingWindow);
          if (lookIn) choose({ lookIn });
        },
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

  async function selectFolder(from: AppWindow | undefined): Promise<string | null> {
    const picked = await pickFolder();
    if (picked !== undefined) return picked;
    const typed = await from?.run(`prompt('مسار المجلد · Path of the folder')`);
    return typeof typed === 'string' && isAbsolute(typed.trim()) ? typed.trim() : null;
  }

  /** The screens stay open beside it: sales can still be made and are kept until the backend is back. */
  async function openBeside(): Promise<void> {
    if (loadingWindow) return;
    const opened = await browser.openWindow(loadingPage, 'normal');
    loadingWindow = opened;
    void opened.closed.then(() => {
      if (loadingWindow === opened) loadingWindow = undefined;
    });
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
        selectBackupFolder: () => selectFolder(mainWindow),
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
      await openBeside();
    },
    async offerBackups(message, backups) {
      const { promise, resolve } = Promise.withResolvers<LostShopChoice>();
      choose = resolve;
      const [en, ar] = message;
      const [what, was] = backups.length ? CHOOSE : NONE_FOUND;
      show({ kind: 'offer', message: [`${en} ${what}`, `${ar} ${was}`], backups });
      await openBeside();
      const choice = await promise;
      show({ kind: undefined, message: undefined, backups: undefined, phase: 'database' });
      return choice;
    },
    showScreens(baseUrl, dataReplacedAt = 0) {
      if (mainWindow) loadingWindow?.close();
      else mainWindow = loadingWindow;
      loadingWindow = undefined;
      if (shownUrl !== baseUrl) void mainWindow?.load(screensPage(baseUrl));
      else if (mainWindow!.loadedAt < dataReplacedAt) mainWindow!.reload();
      shownUrl = baseUrl;
    },
    bringForward: () => void (mainWindow ?? loadingWindow)?.bringToFront(),
    close: async () => void (await Promise.all([browser.close(), devices.close()])),
  };
}

const CHOOSE: Message = [
  'Choose the backup to open the shop from; the last one stands first. The present data are kept beside it.',
  'اختر النسخة الاحتياطية التي يُفتح منها المحل، وأحدثها في الأعلى. تبقى البيانات الحالية محفوظة إلى جانبها.',
];
const NONE_FOUND: Message = [
  'No backups were found here. Connect the drive that holds them and choose its folder.',
  'لم يُعثر على نسخ احتياطية هنا. صِل القرص الذي يحويها واختر مجلدها.',
];
