import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app-config.ts';
import { App } from './app.ts';
import { installPhoneBridge } from './core/environment/phone-bridge.ts';

installPhoneBridge();
void bootstrapApplication(App, appConfig);
