import '@angular/compiler';
import { DOCUMENT, Injector } from '@angular/core';
import { beforeEach, expect, test } from 'vitest';
import { OverlayStack } from './overlay-stack.ts';

let stack: OverlayStack;
let heard: string[];
const says = (text: string) => () => void heard.push(text);

beforeEach(() => {
  const document = Object.assign(new EventTarget(), { activeElement: null });
  const providers = [OverlayStack, { provide: DOCUMENT, useValue: document }];
  stack = Injector.create({ providers }).get(OverlayStack);
  heard = [];
});

test('the topmost layer that can close is asked to, and nothing else', () => {
  expect(stack.dismissTop()).toBe(false);
  stack.add({ scan: says('screen') });
  expect(stack.isOpen()).toBe(false);
  const closeDialog = stack.add({ dismiss: says('dialog') });
  const closeMenu = stack.add({ dismiss: says('menu') });

  stack.dismissTop();
  closeMenu();
  stack.dismissTop();
  closeDialog();

  expect(heard).toEqual(['menu', 'dialog']);
  expect(stack.dismissTop()).toBe(false);
});

test("the browser's back button closes what is on top, but no dialog in which something was typed", () => {
  expect(stack.goBack()).toBe(false);
  stack.add({ dismiss: says('form'), isTyped: () => true });
  const closeQuestion = stack.add({ dismiss: says('question'), isTyped: () => false });
  expect(stack.goBack()).toBe(true);
  closeQuestion();
  expect(stack.goBack()).toBe(true);
  expect(heard).toEqual(['question']);
});

test('menus give way to a key of the screen, a dialog does not', () => {
  expect(stack.leaveMenus()).toBe(true);
  const closeMenu = stack.add({ isMenu: true, dismiss: says('menu') });
  const closeDialog = stack.add({ dismiss: says('dialog') });
  expect(stack.leaveMenus()).toBe(false);
  expect(heard).toEqual([]);
  closeDialog();
  expect(stack.leaveMenus()).toBe(true);
  expect(heard).toEqual(['menu']);
  closeMenu();
});

test('a scan goes to the topmost layer that takes scans', () => {
  expect(stack.scan('1')).toBe(false);
  stack.add({ scan: code => heard.push(`screen ${code}`) });
  stack.add({ dismiss: says('confirm') });
  stack.scan('2');
  const closeWeighing = stack.add({
    dismiss: says('weighing'),
    scan: code => heard.push(`weighing ${code}`),
  });
  stack.scan('3');
  closeWeighing();
  closeWeighing();
  stack.scan('4');

  expect(heard).toEqual(['screen 2', 'weighing 3', 'screen 4']);
});
