import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app-config.ts';
import { installPhoneBridge } from './core/environment/phone-bridge.ts';
import { AppFrame } from './frame/app-frame.ts';

installPhoneBridge();
void bootstrapApplication(AppFrame, appConfig);
