import { type KeyInput, type Page } from 'puppeteer-core';

/** What a user does on a page and sees there; the page may be opened later. */
export function onPage(page: () => Page) {
  const click = (selector: string) => page().locator(selector).click();
  const press = async (...keys: KeyInput[]) => {
    for (const key of keys) await page().keyboard.press(key);
  };
  /** As a human does, into the field that has the focus: faster hands are a scanner's. */
  const type = (text: string) => page().keyboard.type(text, { delay: 85 });
  return {
    click,
    /** Wherever it stands just then: the buttons of the top bar move while others come. */
    async clickInBar(selector: string): Promise<void> {
      const button = await page().waitForSelector(selector);
      await button!.evaluate(button => (button as unknown as { click(): void }).click());
    },
    press,
    type,
    see: (text: string) =>
      page().waitForFunction(
        // What keeps names and amounts in their order can't be seen.
        text =>
          document.body.innerText
            .replace(/[\u2066-\u2069]/g, '')
            .replaceAll('\u00a0', ' ')
            .includes(text),
        { timeout: 8000 },
        text,
      ),
    /** Until the element is out of the page: one that only holds a dialog has no size of its own. */
    gone: (selector: string) =>
      page().waitForFunction(selector => !document.querySelector(selector), { timeout: 8000 }, selector),
    /** Puts the text in place of what the field holds. */
    async fill(selector: string, text: string): Promise<void> {
      await click(selector);
      await page().keyboard.down('Control');
      await press('a');
      await page().keyboard.up('Control');
      await type(text);
    },
    /** As fast as a scanner: no key waits for the answer to the one before, however busy the machine is. */
    async scan(code: string): Promise<void> {
      const { keyboard } = page();
      const keys = [...code, 'Enter'] as KeyInput[];
      await Promise.all(keys.flatMap(key => [keyboard.down(key), keyboard.up(key)]));
    },
  };
}

declare const document: {
  body: { innerText: string };
  querySelector(selector: string): unknown;
};
