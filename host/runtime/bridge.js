/* global window, location, bridge */
// Runs in a window of the host before its page. Makes the objects that the page reaches the host through.
const { origin, token, objects } = bridge;
if (window === window.top && location.origin === origin) {
  const waiting = new Map();
  let lastId = 0;

  const operation =
    name =>
    (...args) =>
      new Promise((resolve, reject) => {
        waiting.set(++lastId, { resolve, reject });
        window.sarvoCall(JSON.stringify({ token, id: lastId, name, args }));
      });

  Object.defineProperty(window, 'sarvoAnswer', {
    value(id, succeeded, result) {
      const { resolve, reject } = waiting.get(id);
      waiting.delete(id);
      if (succeeded) resolve(result);
      else reject(new Error(result));
    },
  });

  const listening = {};
  Object.defineProperty(window, 'sarvoPush', {
    value(member, value) {
      for (const listener of listening[member]) listener(value);
    },
  });

  for (const [object, { values, operations, listeners }] of Object.entries(objects)) {
    window[object] = { ...values };
    for (const name of operations) window[object][name] = operation(`${object}.${name}`);
    for (const name of listeners) {
      const heard = (listening[`${object}.${name}`] = []);
      window[object][name] = listener => void heard.push(listener);
    }
  }
}
