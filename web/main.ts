import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app-config.ts';
import { recoverFromDisk } from './core/disk-copy.ts';
import { installPhoneBridge } from './core/environment/phone-bridge.ts';
import { AppFrame } from './frame/app-frame.ts';

void recoverFromDisk().then(() => {
  installPhoneBridge();
  return bootstrapApplication(AppFrame, appConfig);
});
