import { join, resolve } from 'node:path';
import { DATABASE, formerFolder } from '../settings/folders.ts';
import type { BackendCommand } from './backend-process.ts';

interface BackendSetting {
  root: string;
  dataDir: string;
  webDir: string;
  clientCode?: string;
  logoLightPath?: string;
  google?: { id: string; secret: string };
}

/** The program file of the backend: this repository's, or the Java one that the user has set. */
export const backendEntry = (root: string): string =>
  resolve(root, process.env.SARVO_BACKEND_JAR || 'backend/main.ts');

export function backendCommand(setting: BackendSetting, port: number): BackendCommand {
  const { root, dataDir, webDir, clientCode, logoLightPath, google } = setting;
  const entry = backendEntry(root);
  const env: NodeJS.ProcessEnv = {
    ...process.env,
    SARVO_PORT: String(port),
    SARVO_DB_FILE: join(dataDir, DATABASE),
    SARVO_LOG_FILE: join(dataDir, 'backend.log'),
    SARVO_WEB_DIR: webDir,
    SARVO_FORMER_FOLDER: formerFolder(dataDir),
    SARVO_CLIENT_CODE: clientCode,
    SARVO_LOGO_LIGHT_PATH: logoLightPath,
    SARVO_GOOGLE_CLIENT_ID: google?.id,
    SARVO_GOOGLE_CLIENT_SECRET: google?.secret,
  };
  if (!process.env.SARVO_BACKEND_JAR) return { program: process.execPath, args: [entry], env, dataDir };
  const javaHome = process.env.SARVO_JAVA_HOME || process.env.JAVA_HOME;
  return {
    program: javaHome ? join(javaHome, 'bin', 'java') : 'java',
    args: ['-jar', entry],
    env: { ...env, SPRING_PROFILES_ACTIVE: process.env.SPRING_PROFILES_ACTIVE || 'prod' },
    dataDir,
  };
}
