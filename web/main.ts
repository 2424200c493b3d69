import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app-config.ts';
import { recoverFromDisk } from './core/disk-copy.ts';
import { installPhoneBridge } from './core/environment/phone-bridge.ts';
import { ignoreStrayPresses } from './core/ui/double-press.ts';
import { AppFrame } from './frame/app-frame.ts';

void recoverFromDisk().then(() => {
  installPhoneBridge();
  ignoreStrayPresses();
  return bootstrapApplication(AppFrame, appConfig);
});
