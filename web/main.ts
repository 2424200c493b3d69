import { Component, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';

@Component({ selector: 'app-root', template: `<p>Sarvo</p>` })
class Root {}

void bootstrapApplication(Root, { providers: [provideZonelessChangeDetection()] });
