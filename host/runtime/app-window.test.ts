import { test } from 'vitest';
import { AppWindow } from './app-window.ts';

test('a window that is closed while the host does something with it only says that it is', async () => {
  const window: AppWindow = new AppWindow(
    {
      async send() {
        window.end();
        throw new Error('The page is closed.');
      },
    },
    'session',
  );
  await window.load({ url: 'about:blank', objects: {}, script: '' });
  await window.resize();
  await window.bringToFront();
  await window.closed;
});
