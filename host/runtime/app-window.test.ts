import { test } from 'vitest';
import { createAppWindow } from './app-window.ts';

test('a window that is closed while the host does something with it only says that it is', async () => {
  const { window, end } = createAppWindow(
    {
      async send() {
        end();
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
